#include "sample/server/game_script.h"

#include "common/text.h"
#include "game/protocol/registry.h"
#include "game/protocol/role_records.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstring>

namespace sample {
namespace {

// Takes the first word off.
std::string_view Word(std::string_view& text)
{
    text = common::Trimmed(text);
    const size_t end = std::min(text.find_first_of(" \t"), text.size());
    const std::string_view word = text.substr(0, end);
    text = common::Trimmed(text.substr(end));
    return word;
}

// A "#" starts a comment unless it stands in quotes.
std::string_view WithoutComment(std::string_view line)
{
    bool isQuoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == '\\')
            ++i;
        else if (line[i] == '"')
            isQuoted = !isQuoted;
        else if (line[i] == '#' && !isQuoted)
            return line.substr(0, i);
    }
    return line;
}

bool IsNumber(std::string_view text)
{
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}

struct Line {
    int number;
    size_t indent;
    std::string_view text;
};

const std::map<std::string_view, GameStep::Kind> kSteps = {
    {"send", GameStep::Send},     {"all", GameStep::All},       {"raw", GameStep::Raw}, {"wait", GameStep::Wait},
    {"usual", GameStep::Usual},   {"close", GameStep::Close},   {"log", GameStep::Log}, {"repeat", GameStep::Repeat},
    {"random", GameStep::Random}, {"damage", GameStep::Damage},
};

// The steps that stand deeper than `indent`, from `at` on. Answers an error text.
std::string ReadSteps(const std::vector<Line>& lines, size_t& at, size_t indent, std::vector<GameStep>& steps)
{
    while (at < lines.size() && lines[at].indent > indent) {
        std::string_view rest = lines[at].text;
        const std::string_view word = Word(rest);
        const auto kind = kSteps.find(word);
        if (kind == kSteps.end())
            return fmt::format("line {}: there is no step '{}'", lines[at].number, word);
        // What has no names to fill in must be right already now.
        std::string fault;
        if ((kind->second == GameStep::Send || kind->second == GameStep::All) && rest.find('$') == rest.npos &&
            !protocol::ParseMessage(rest, &fault))
            return fmt::format("line {}: {}", lines[at].number, fault);

        const size_t step = steps.size();
        steps.push_back({kind->second, std::string(rest), 0, lines[at].number});
        const size_t stepIndent = lines[at++].indent;
        if (kind->second == GameStep::Repeat) {
            if (std::string error = ReadSteps(lines, at, stepIndent, steps); !error.empty())
                return error;
            steps.push_back({GameStep::End, {}, 0, 0});
            steps[step].end = steps.size();
        }
    }
    return {};
}

} // namespace

bool GameBlock::IsFor(const protocol::Layout& layout, const void* message) const
{
    if (trigger != layout.name)
        return false;
    return std::all_of(fields.begin(), fields.end(), [&](const std::string& field) {
        return DumpField(layout, message, field) == DumpField(layout, condition.Get(), field);
    });
}

std::string GameScript::Load(std::string_view text)
{
    GameScript script;
    std::vector<Line> lines;
    for (int number = 1; !text.empty(); ++number) {
        const size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = WithoutComment(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        if (!common::Trimmed(line).empty())
            lines.push_back({number, line.find_first_not_of(" \t"), common::Trimmed(line)});
    }

    for (size_t at = 0; at < lines.size();) {
        const Line& line = lines[at++];
        std::string_view rest = line.text;
        const std::string_view kind = Word(rest);
        auto block = std::make_shared<GameBlock>();
        std::string fault;
        if (kind == "account") {
            const std::string_view name = Word(rest);
            script.accounts[std::string(name)] = rest;
            continue;
        }
        if (kind == "role") {
            const std::string_view account = Word(rest);
            protocol::ROLE_BRIEF_INFO role;
            if (!Parse(protocol::ROLE_BRIEF_INFO::kLayout, &role, rest, &fault))
                return fmt::format("line {}: {}", line.number, fault);
            script.roles.emplace_back(account, rest);
            continue;
        }
        if (kind == "on") {
            const std::string_view condition = rest;
            block->trigger = Word(rest);
            if (block->trigger != "connect" && block->trigger != "leave") {
                block->condition = protocol::ParseMessage(condition, &fault);
                if (!block->condition)
                    return fmt::format("line {}: {}", line.number, fault);
                for (const protocol::Field& field : block->condition.GetLayout().fields)
                    if ((" " + std::string(rest)).find(" " + std::string(field.name) + "=") != std::string::npos)
                        block->fields.emplace_back(field.name);
            }
        } else if (kind == "every" && IsNumber(rest) && rest.size() < 9) {
            block->period = std::max(1, std::stoi(std::string(rest)));
        } else {
            return fmt::format("line {}: '{}' is no account, role, on or every", line.number, line.text);
        }
        if (std::string error = ReadSteps(lines, at, line.indent, block->steps); !error.empty())
            return error;
        script.blocks.push_back(std::move(block));
    }
    *this = std::move(script);
    return {};
}

const GameStep* GamePlay::Next(std::string& text)
{
    while (m_at < m_block->steps.size()) {
        const GameStep& step = m_block->steps[m_at++];
        if (step.kind == GameStep::Repeat) {
            const std::string filled = Fill(step.text);
            std::string_view count = filled;
            m_loops.push_back({m_at, 0, Sum(count)});
            if (m_loops.back().count <= 0) {
                m_at = step.end;
                m_loops.pop_back();
            }
        } else if (step.kind == GameStep::End) {
            Loop& loop = m_loops.back();
            if (++loop.i < loop.count)
                m_at = loop.begin;
            else
                m_loops.pop_back();
        } else {
            text = Fill(step.text);
            return &step;
        }
    }
    return nullptr;
}

std::string GamePlay::Fill(std::string_view text) const
{
    std::string filled;
    while (!text.empty()) {
        const size_t dollar = text.find('$');
        filled += text.substr(0, dollar);
        if (dollar == text.npos)
            break;
        text.remove_prefix(dollar + 1);
        if (text.starts_with('(')) {
            text.remove_prefix(1);
            filled += std::to_string(Sum(text));
            text.remove_prefix(text.starts_with(')') ? 1 : 0);
        } else {
            size_t end = 0;
            while (end < text.size() && (std::isalnum(uint8_t(text[end])) || std::strchr("_.", text[end])))
                ++end;
            filled += end ? Value(text.substr(0, end)) : "$";
            text.remove_prefix(end);
        }
    }
    return filled;
}

std::string GamePlay::Value(std::string_view name) const
{
    if (name == "i")
        return std::to_string(m_loops.empty() ? 0 : m_loops.back().i);
    const auto value = m_cause ? DumpField(m_cause.GetLayout(), m_cause.Get(), name) : std::nullopt;
    return value.value_or("0");
}

// `level` 0 adds, 1 multiplies, 2 reads a number, a name or a bracket.
int64_t GamePlay::Sum(std::string_view& text, int level) const
{
    text = common::Trimmed(text);
    if (level == 2) {
        if (text.starts_with('(')) {
            text.remove_prefix(1);
            const int64_t value = Sum(text);
            text.remove_prefix(text.starts_with(')') ? 1 : 0);
            return value;
        }
        size_t end = 0;
        while (end < text.size() && (std::isalnum(uint8_t(text[end])) || std::strchr("_.", text[end])))
            ++end;
        const std::string word(text.substr(0, end));
        text = common::Trimmed(text.substr(end));
        const std::string digits = IsNumber(word) ? word : Value(word);
        int64_t value = 0;
        std::from_chars(digits.data(), digits.data() + digits.size(), value);
        return value;
    }
    int64_t value = Sum(text, level + 1);
    while (!text.empty() && std::strchr(level ? "*/%" : "+-", text.front())) {
        const char sign = text.front();
        text.remove_prefix(1);
        const int64_t other = Sum(text, level + 1);
        if (sign == '+' || sign == '-')
            value = int64_t(sign == '+' ? uint64_t(value) + uint64_t(other) : uint64_t(value) - uint64_t(other));
        else if (sign == '*')
            value = int64_t(uint64_t(value) * uint64_t(other));
        else if (other > 0)
            value = sign == '/' ? value / other : value % other;
    }
    return value;
}

} // namespace sample
