#include "server/providers.h"

#include <curl/curl.h>
#include <jansson.h>
extern "C" {
#include <jose/b64.h>
#include <jose/jws.h>
}

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/data/sha256.h"
#include "engine/services/value.h"

namespace tundrel::server {

using engine::Value;

namespace {

using Json = std::unique_ptr<json_t, void (*)(json_t*)>;

bool IsSigned(const std::string& token, const std::string& keys) {
    const auto parts = engine::Split(token, '.');
    const Json set(json_loadb(keys.data(), keys.size(), 0, nullptr), json_decref);
    if (parts.size() != 3 || !set) return false;
    const auto text = [](std::string_view part) { return json_stringn(part.data(), part.size()); };
    const Json letter(json_pack("{s:o?, s:o?, s:o?}", "protected", text(parts[0]), "payload", text(parts[1]),
                                "signature", text(parts[2])),
                      json_decref);
    return letter && jose_jws_ver(nullptr, letter.get(), nullptr, set.get(), false);
}

std::optional<Value> Claims(const std::string& token) {
    const std::string_view part = engine::Split(token, '.')[1];
    std::string text(part.size(), ' ');
    const auto size = jose_b64_dec_buf(part.data(), part.size(), text.data(), text.size());
    return size == SIZE_MAX ? std::nullopt : Value::FromJson(text.substr(0, size));
}

bool IsFor(const Value& audience, const std::string& name) {
    if (audience.Text() == name) return true;
    for (auto& [place, one] : audience.GetChildren())
        if (one.Text() == name) return true;
    return false;
}

/// Empty when it can't be had.
std::string Download(const std::string& address) {
    constexpr std::size_t Largest = 1 << 16;
    const std::unique_ptr<CURL, void (*)(CURL*)> line(curl_easy_init(), curl_easy_cleanup);
    std::string text;
    curl_easy_setopt(line.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(line.get(), CURLOPT_PROTOCOLS_STR, "https");
    curl_easy_setopt(line.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(line.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(line.get(), CURLOPT_TIMEOUT, 5L);
    curl_easy_setopt(line.get(), CURLOPT_WRITEDATA, &text);
    curl_easy_setopt(
        line.get(), CURLOPT_WRITEFUNCTION, +[](char* bytes, std::size_t, std::size_t size, void* into) {
            auto& all = *static_cast<std::string*>(into);
            if (all.size() + size > Largest) return std::size_t(0);
            all.append(bytes, size);
            return size;
        });
    return curl_easy_perform(line.get()) == CURLE_OK ? text : "";
}

}  // namespace

void Providers::Set(const std::string& name, const std::string& issuer, const std::string& audience,
                    const std::string& keys) {
    const bool isAddress = keys.starts_with("https://");
    m_sql.Holding(name, [&] {
        m_sql.Ask("DELETE FROM providers WHERE name = $1", {name});
        m_sql.Ask(
            "INSERT INTO providers (name, issuer, audience, address, keys, fetched)"
            " VALUES ($1, $2, $3, $4, $5, now() - interval '1 day')",
            {name, issuer, audience, isAddress ? keys : "", isAddress ? "" : keys});
        return true;
    });
}

std::optional<Identity> Providers::Check(const std::string& name, const std::string& token, const std::string& nonce) {
    const auto found = m_sql.Ask(
        "SELECT issuer, audience, address, keys, floor(extract(epoch FROM now()))::text,"
        " (fetched < now() - interval '5 minutes')::text FROM providers WHERE name = $1",
        {name});
    if (found.empty()) return std::nullopt;
    const auto& [issuer, audience, address, keys, now, isOld] =
        std::tie(found[0][0], found[0][1], found[0][2], found[0][3], found[0][4], found[0][5]);
    if (!IsSigned(token, keys)) {
        // Providers change their keys now and then. Strange tokens don't make this server ask all the time.
        if (address.empty() || isOld != "true") return std::nullopt;
        m_sql.Ask("UPDATE providers SET fetched = now() WHERE name = $1", {name});
        const std::string fresh = Download(address);
        if (fresh.empty()) throw Unavailable("the keys of " + name + " can't be had");
        m_sql.Ask("UPDATE providers SET keys = $2 WHERE name = $1", {name, fresh});
        if (!IsSigned(token, fresh)) return std::nullopt;
    }
    const auto claims = Claims(token);
    if (!claims) return std::nullopt;
    const std::string subject = (*claims)["sub"].Text(), answered = (*claims)["nonce"].Text();
    const bool isHis = (*claims)["iss"].Text() == issuer && IsFor((*claims)["aud"], audience);
    const bool isFresh = (*claims)["exp"].Whole() > std::stoll(now);
    // Some providers sign the nonce itself and some its sum.
    const bool isAnswer = answered.empty() ? nonce.empty() : answered == nonce || answered == engine::Sha256(nonce);
    if (subject.empty() || !isHis || !isFresh || !isAnswer) return std::nullopt;
    return Identity{name, subject};
}

}  // namespace tundrel::server
