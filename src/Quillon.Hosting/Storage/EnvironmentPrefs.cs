/*
 * Offers static calls for prefs, which go to one shared EnvironmentPrefsStorage wrapped around a
 * plain storage. The static constructor calls Init with the engine's prefs, and a later Init
 * replaces GlobalStorage and Storage together. The selected environment lives in the wrapper, not
 * here. Long values travel as invariant text through the string calls.
 */
using System.Globalization;

namespace Quillon.Hosting.Storage;

/// <summary>The application's prefs for the selected server environment.</summary>
public static class EnvironmentPrefs
{
    static EnvironmentPrefs() => Init(new VantorPlayerPrefsStorage());

    /// <summary>The values that are common to all environments.</summary>
    public static IPrefsStorage GlobalStorage { get; private set; } = null!;

    public static EnvironmentPrefsStorage Storage { get; private set; } = null!;

    public static void Init(IPrefsStorage storage)
    {
        GlobalStorage = storage;
        // The new wrapper starts with a null environment, so a selection made before Init must be
        // made again afterwards.
        Storage = new EnvironmentPrefsStorage(environment: null, storage);
    }

    [System.Diagnostics.CodeAnalysis.AllowNull]
    public static string environment
    {
        get => Storage.Environment;
        set => Storage.Environment = value;
    }

    public static void SetInt(string key, int value) => Storage.SetInt(key, value);
    public static int GetInt(string key, int defaultValue) => Storage.GetInt(key, defaultValue);
    public static void SetFloat(string key, float value) => Storage.SetFloat(key, value);
    public static float GetFloat(string key, float defaultValue) => Storage.GetFloat(key, defaultValue);
    public static void SetString(string key, string? value) => Storage.SetString(key, value);
    public static string GetString(string key, string defaultValue) => Storage.GetString(key, defaultValue);
    public static bool HasKey(string key) => Storage.HasKey(key);
    public static void DeleteKey(string key) => Storage.DeleteKey(key);
    public static void Save() => Storage.Save();

    public static void SetLong(string key, long value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));

    /// <summary>
    /// Text that isn't a whole number within the range of long, such as "12.5", gives defaultValue
    /// rather than an exception. The invariant culture matches SetLong, so a stored value reads
    /// back the same under any system language.
    /// </summary>
    public static long GetLong(string key, long defaultValue) =>
        long.TryParse(GetString(key, ""), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;
}
