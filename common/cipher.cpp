#include "common/cipher.h"

#include <memory>
#include <stdexcept>

#include <fmt/format.h>
#include <openssl/core_names.h>
#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/provider.h>

namespace common {
namespace {

// DES and RC2 are in OpenSSL's "legacy" part. It gets a context of its own, so nobody else sees it switched on.
OSSL_LIB_CTX* LegacyContext()
{
    static OSSL_LIB_CTX* const context = [] {
        OSSL_LIB_CTX* made = OSSL_LIB_CTX_new();
        OSSL_PROVIDER_load(made, "legacy");
        OSSL_PROVIDER_load(made, "default");
        return made;
    }();
    return context;
}

struct Form {
    const char* name;
    size_t shortestKey, longestKey, block;
    bool legacy;
};

const Form& FormOf(BlockCipher cipher)
{
    static const Form forms[] = {
        {"AES-128-CBC", 16, 16, 16, false}, {"DES-CBC", 8, 8, 8, true}, {"RC2-CBC", 5, 16, 8, true}};
    return forms[int(cipher)];
}

[[noreturn]] void Fail(const Form& form, std::string_view what)
{
    ERR_clear_error();
    throw std::runtime_error(fmt::format("{}: {}", form.name, what));
}

const unsigned char* Bytes(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::string Run(BlockCipher cipher, std::string_view key, std::string_view iv, std::string_view input, bool encipher)
{
    const Form& form = FormOf(cipher);
    if (key.size() < form.shortestKey || key.size() > form.longestKey || iv.size() != form.block)
        Fail(form, "the key or the start value has the wrong length");
    if (input.size() > size_t(INT32_MAX) - form.block)
        Fail(form, "more than 2 GiB of data");
    // Freeing the context also clears the key.
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    const std::unique_ptr<EVP_CIPHER, decltype(&EVP_CIPHER_free)> algorithm(
        EVP_CIPHER_fetch(form.legacy ? LegacyContext() : nullptr, form.name, nullptr), EVP_CIPHER_free);
    if (!algorithm)
        Fail(form, "not available on this machine");
    bool good = EVP_CipherInit_ex(context.get(), algorithm.get(), nullptr, nullptr, nullptr, encipher) == 1;
    if (cipher == BlockCipher::Rc2) {
        size_t bits = key.size() * 8;
        const OSSL_PARAM parameters[] = {OSSL_PARAM_construct_size_t(OSSL_CIPHER_PARAM_RC2_KEYBITS, &bits),
                                         OSSL_PARAM_construct_end()};
        good = good && EVP_CIPHER_CTX_set_key_length(context.get(), int(key.size())) == 1 &&
               EVP_CIPHER_CTX_set_params(context.get(), parameters) == 1;
    }
    if (!good || EVP_CipherInit_ex(context.get(), nullptr, nullptr, Bytes(key), Bytes(iv), encipher) != 1)
        Fail(form, "the cipher can't be set up");

    std::string output(input.size() + form.block, '\0');
    auto* const to = reinterpret_cast<unsigned char*>(output.data());
    int done = 0, last = 0;
    if (EVP_CipherUpdate(context.get(), to, &done, Bytes(input), int(input.size())) != 1 ||
        EVP_CipherFinal_ex(context.get(), to + done, &last) != 1)
        Fail(form, "damaged data or another key");
    output.resize(size_t(done) + size_t(last));
    return output;
}

} // namespace

std::string Encipher(BlockCipher cipher, std::string_view key, std::string_view iv, std::string_view plain)
{
    return Run(cipher, key, iv, plain, true);
}

std::string Decipher(BlockCipher cipher, std::string_view key, std::string_view iv, std::string_view enciphered)
{
    return Run(cipher, key, iv, enciphered, false);
}

} // namespace common
