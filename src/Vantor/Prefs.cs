using System.IO.Hashing;
using System.Text.Json;

namespace Vantor;

/// <summary>
/// Stores small values by key. If a key is missing, or its value has another type, the default is returned. The file is replaced as a
/// whole. Other users can't read it, since it contains the device's credential.
/// </summary>
public static class Prefs
{
    static readonly Lock Gate = new();
    static Dictionary<string, JsonElement>? values;
    static bool changed, isOutOfReach;

    static string File => Path.Combine(Engine.Platform.DataFolder, "prefs.json");
    static Dictionary<string, JsonElement> Values => values ??= Read() ?? [];

    static Dictionary<string, JsonElement>? Read()
    {
        try
        {
            return SafeFile.Read(File, static bytes =>
            {
                if (!IsSound(bytes)) return null;
                var values = JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(bytes);
                // Every text is read now, since invalid characters cause an exception only when a text is read.
                foreach (var value in values?.Values ?? (IEnumerable<JsonElement>)[])
                    if (value.ValueKind == JsonValueKind.String) value.GetString();
                return values;
            });
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"The preferences can't be opened, and stay as they are: {e.Message}");
            isOutOfReach = true;
            return null;
        }
    }

    /// <summary>
    /// Returns a checksum, since many damaged files can still be parsed. It consists of spaces and tabs after the JSON, which parsers
    /// ignore, so versions of the game without the checksum can read the file, too.
    /// </summary>
    static byte[] Seal(ReadOnlySpan<byte> text)
    {
        var sum = Crc32.HashToUInt32(text);
        var seal = new byte[32];
        for (var i = 0; i < seal.Length; i++) seal[i] = (byte)((sum >> i & 1) == 0 ? ' ' : '\t');
        return seal;
    }

    static bool IsSound(ReadOnlySpan<byte> file)
    {
        var text = file.TrimEnd(" \t"u8);
        var seal = file[text.Length..];
        return seal.Length != 32 || seal.SequenceEqual(Seal(text));
    }

    // Integers are stored as numbers, floats as arrays like [1.5], and strings as strings, so that their types can be distinguished.

    public static int GetInt(string key, int fallback = 0) =>
        Find(key) is { ValueKind: JsonValueKind.Number } e && e.TryGetInt32(out var value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        Find(key) is { ValueKind: JsonValueKind.Array } e && e.GetArrayLength() == 1 && e[0].TryGetSingle(out var value) ? value : fallback;

    public static string GetString(string key, string fallback = "") =>
        Find(key) is { ValueKind: JsonValueKind.String } e ? e.GetString()! : fallback;

    public static void SetInt(string key, int value) => Set(key, JsonSerializer.SerializeToElement(value));
    public static void SetFloat(string key, float value) =>
        Set(key, JsonSerializer.SerializeToElement(float.IsFinite(value) ? [value] : Array.Empty<float>()));

    /// <summary>Stores a text. If it is null, the key is deleted.</summary>
    public static void SetString(string key, string? value)
    {
        if (value is null) Delete(key);
        else Set(key, JsonSerializer.SerializeToElement(value));
    }

    public static bool Has(string key) => Find(key) is not null;

    public static void Delete(string key)
    {
        lock (Gate) changed |= Values.Remove(key);
    }

    public static void DeleteAll()
    {
        lock (Gate)
        {
            values = [];
            changed = true;
        }
    }

    /// <summary>
    /// Writes the values to their file, and returns false if this failed. A file that couldn't be read isn't overwritten.
    /// </summary>
    public static bool Save()
    {
        lock (Gate)
        {
            if (!changed) return true;
            if (isOutOfReach) return false;

            try
            {
                var text = JsonSerializer.SerializeToUtf8Bytes(Values);
                SafeFile.Write(File, [.. text, .. Seal(text)]);
                changed = false;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Warning($"The preferences can't be saved: {e.Message}");
            }

            return !changed;
        }
    }

    internal static void Reset()
    {
        Save();
        values = null;
        changed = false;
        isOutOfReach = false;
    }

    static JsonElement? Find(string key)
    {
        lock (Gate) return Values.TryGetValue(key, out var value) ? value : null;
    }

    static void Set(string key, JsonElement value)
    {
        lock (Gate)
        {
            Values[key] = value;
            changed = true;
        }
    }
}
