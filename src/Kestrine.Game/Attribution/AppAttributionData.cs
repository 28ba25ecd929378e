using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kestrine.Game.Attribution;

/// <summary>What brought a player to the game: an advertisement that led to the install, or a link that opened the game.</summary>
public enum AppAttribututionEventSource { ConversionData, AttributionData }

/// <param name="Data">A JSON object.</param>
public readonly record struct AppAttributionEvent(AppAttribututionEventSource Source, string Data);

public readonly record struct AppAttributionReceivedEvent(AppAttributionData AppAttributionData);

public sealed class AppAttributionData
{
    public const string CAMPAIGN_DATA_KEY = "campaign", CREATIVE_NAME_DATA_KEY = "af_ad", ADSET_NAME_DATA_KEY = "af_adset";

    public required AppAttribututionEventSource Source { get; init; }
    public required string Data { get; init; }
    /// <summary>The parsed data. Null if the received text is no JSON object.</summary>
    public JsonObject? DataDictionary { get; private init; }

    public string? Campaign => GetDataDictionaryValueAsString(CAMPAIGN_DATA_KEY);
    public string? Creative => GetDataDictionaryValueAsString(CREATIVE_NAME_DATA_KEY);
    public string? AdSet => GetDataDictionaryValueAsString(ADSET_NAME_DATA_KEY);

    /// <summary>Returns null for an empty text.</summary>
    public static AppAttributionData? CreateFromDeepLinkEvent(AppAttribututionEventSource source, string? data) =>
        string.IsNullOrEmpty(data) ? null : new() { Source = source, Data = data, DataDictionary = TryParse(data) };

    /// <summary>Returns null if the text is no JSON object: it comes from outside the game, and may be anything.</summary>
    public static JsonObject? TryParse(string text)
    {
        try
        {
            var parsed = JsonNode.Parse(text) as JsonObject;
            // Duplicate names only cause an exception when the object is read, so it is read here.
            _ = parsed?.Count;
            return parsed;
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            Logger.WarnCh("Attribution", "This is no JSON object of", text.Length, "characters:", e.Message);
            return null;
        }
    }

    public bool DataDictionaryContainsKey(string key) => DataDictionary?.ContainsKey(key) == true;

    public string? GetDataDictionaryValueAsString(string key) => DataDictionary?[key]?.ToString();

    public override string ToString()
    {
        static string Show(string key, JsonNode? value) =>
            key == LinkSecrets.Name ? "..." : LinkSecrets.Hide(value?.ToString()) ?? "NULL";
        var entries = DataDictionary is { Count: > 0 } known
            ? string.Concat(known.Select(static entry => $"{entry.Key} - {Show(entry.Key, entry.Value)}, ")) : "EMPTY";
        return $"[AppAttributionData Source:{Source} Data:{(Data.Length > 0 ? LinkSecrets.Hide(Data) : "BLANK")} DataDictionary:{entries}]";
    }
}
