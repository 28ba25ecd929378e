/*
 * Keeps one typed setting in memory and mirrors it to the prefs under its key. The type parameter
 * decides at construction which kind of pref holds the value. Reading Value is served from the
 * cache and doesn't touch the prefs. Setting and resetting update the prefs and the cache first
 * and call the listeners last, while refreshing and ignoring the saved value stay silent.
 */
using System.Runtime.CompilerServices;

namespace Kestrine.Game.Configuration;

public interface iPlayerPrefKeyItem
{
    void RefreshCache();
    void Reset();
    /// <summary>Ignores the saved value during this run, and uses the default.</summary>
    void IgnoreSaved();
}

public interface iPlayerPrefChangedListener<T>
{
    void PlayerPrefChanged(PlayerPrefKeyItem<T> item);
}

/// <summary>
/// A setting of this device, stored under a fixed key. The value is cached. A new value is stored at once, and all listeners are called.
/// </summary>
public sealed class PlayerPrefKeyItem<T> : iPlayerPrefKeyItem
{
    public enum SavingType { Bool, String, Int, Float, Unknown }

    const int DEFAULT_LISTENER_SIZE_ARRAY = 10;

    readonly T defaultValue;
    readonly string saveKey;
    readonly SavingType savingType;
    readonly ListenerList<iPlayerPrefChangedListener<T>> listeners;
    T cachedValue;
    bool ignoresSaved;

    public PlayerPrefKeyItem(T defaultValue, string saveKey, iPlayerPrefChangedListener<T>? onChangeListener = null,
        iPlayerPrefChangedListener<T>? onInitialiseListener = null, int listenerArrayCapacity = -1)
    {
        // Read needs the saving type, the key and the default, so they are set before it. The
        // listeners come after it, when the cache is filled.
        savingType = GetSavingType();
        this.saveKey = saveKey;
        this.defaultValue = defaultValue;
        listeners = new(listenerArrayCapacity < 0 ? DEFAULT_LISTENER_SIZE_ARRAY : listenerArrayCapacity);
        cachedValue = Read();
        listeners.Add(onChangeListener);
        // This listener is called once with the starting value and isn't registered, so later
        // changes don't reach it.
        onInitialiseListener?.PlayerPrefChanged(this);
    }

    public T Value
    {
        get => cachedValue;
        set
        {
            // The cache changes first, so that a listener which reads Value gets the new one.
            // Equal values aren't filtered out: setting the same value twice stores and notifies
            // twice.
            cachedValue = value;
            Write(value);
            FireListeners();
        }
    }

    public bool HasSavedValue => Prefs.Has(saveKey);

    public void SetValue(T value) => Value = value;

    public void AddListener(iPlayerPrefChangedListener<T>? listener, bool fireImmediately)
    {
        listeners.Add(listener);
        if (fireImmediately) listener?.PlayerPrefChanged(this);
    }

    public void RemoveListener(iPlayerPrefChangedListener<T>? listener) => listeners.Remove(listener);

    /// <summary>Reads the value again, after the prefs were changed elsewhere. Listeners aren't called.</summary>
    public void RefreshCache() => cachedValue = Read();

    public void Reset()
    {
        Prefs.Delete(saveKey);
        cachedValue = Read();
        FireListeners();
    }

    public void IgnoreSaved()
    {
        // A value that is set after this is still stored and cached, but the next RefreshCache or
        // Reset brings back the default.
        ignoresSaved = true;
        RefreshCache();
    }

    void FireListeners()
    {
        foreach (var listener in listeners) listener.PlayerPrefChanged(this);
    }

    T Read() => ignoresSaved ? defaultValue : savingType switch
    {
        SavingType.Bool => As(Prefs.GetInt(saveKey, To<bool>(defaultValue) ? 1 : 0) == 1),
        SavingType.String => As(Prefs.GetString(saveKey, To<string>(defaultValue))),
        SavingType.Int => As(Prefs.GetInt(saveKey, ToInt(defaultValue))),
        SavingType.Float => As(Prefs.GetFloat(saveKey, To<float>(defaultValue))),
        _ => default!,
    };

    void Write(T value)
    {
        switch (savingType)
        {
            case SavingType.Bool: Prefs.SetInt(saveKey, To<bool>(value) ? 1 : 0); break;
            case SavingType.String: Prefs.SetString(saveKey, To<string>(value)); break;
            case SavingType.Int: Prefs.SetInt(saveKey, ToInt(value)); break;
            case SavingType.Float: Prefs.SetFloat(saveKey, To<float>(value)); break;
        }
    }

    static SavingType GetSavingType()
    {
        var type = typeof(T);
        if (type.IsEnum || type == typeof(int)) return SavingType.Int;
        if (type == typeof(bool)) return SavingType.Bool;
        if (type == typeof(string)) return SavingType.String;
        if (type == typeof(float)) return SavingType.Float;
        EngineLog.Error($"PlayerPrefKeyItem with type {type.FullName} not implemented.");
        return SavingType.Unknown;
    }

    static U To<U>(T value) => (U)(object)value!;

    /// <summary>
    /// Convert also handles enums based on another type, such as byte, which can't be unboxed as an
    /// int. An enum value beyond the int range throws.
    /// </summary>
    static int ToInt(T value) => typeof(T).IsEnum ? Convert.ToInt32(value) : To<int>(value);

    /// <summary>
    /// The reinterpreting cast checks nothing. It holds because the saving type was chosen from T,
    /// so U is T itself unless T is an enum.
    /// </summary>
    static T As<U>(U value) => typeof(T).IsEnum ? (T)Enum.ToObject(typeof(T), value!) : Unsafe.As<U, T>(ref value);
}
