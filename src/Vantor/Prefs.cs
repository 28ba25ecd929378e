namespace Vantor;

/// <summary>
/// Small stored values by key. An absent key, or one of another type, answers the default. The file is replaced as a whole,
/// and only its user can read it: it holds the device credential.
/// </summary>
public static class Prefs
{
    public static int GetInt(string key, int fallback = 0) => throw null!;
    public static float GetFloat(string key, float fallback = 0) => throw null!;
    public static string GetString(string key, string fallback = "") => throw null!;
    public static void SetInt(string key, int value) => throw null!;
    public static void SetFloat(string key, float value) => throw null!;
    /// <summary>Null deletes the key.</summary>
    public static void SetString(string key, string? value) => throw null!;
    public static bool Has(string key) => throw null!;
    public static void Delete(string key) => throw null!;
    public static void DeleteAll() => throw null!;
    public static void Save() => throw null!;
}
