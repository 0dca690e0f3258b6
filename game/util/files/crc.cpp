/*
 * Keeps a running CRC-32 through zlib, so data fed in pieces gives the same digest as data fed at
 * once.
 */
#include "game/util/files/crc.h"

#include <zlib.h>

void CRC::UpdateByte(uint8_t byte)
{
    m_value = uint32_t(crc32(m_value, &byte, 1));
}

void CRC::Update(std::string_view data)
{
    m_value = uint32_t(crc32_z(m_value, reinterpret_cast<const Bytef*>(data.data()), data.size()));
}

uint32_t CRC::CalculateDigest(std::string_view data)
{
    CRC crc;
    crc.Update(data);
    return crc.GetDigest();
}
