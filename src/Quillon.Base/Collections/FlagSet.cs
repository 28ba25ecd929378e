namespace Quillon.Base.Collections;

/// <summary>A set of values of an enumeration in 32 bits. Values whose numbers differ by 32 share a bit.</summary>
public struct FlagSet<TEnum> where TEnum : struct, IComparable, IConvertible, IFormattable
{
    uint flags;

    /// <summary>
    /// Whether the type is an enum with few enough values for one bit each. The type constraint also allows numeric types.
    /// </summary>
    public static bool IsValidFlagType() => typeof(TEnum).IsEnum && Enum.GetNames(typeof(TEnum)).Length < 32;

    public static uint GetMask(TEnum value) => 1u << Convert.ToInt32(value);

    public void Set(TEnum value) => flags |= GetMask(value);

    public void Set(TEnum value, bool enabled)
    {
        if (enabled)
            Set(value);
        else
            Unset(value);
    }

    public void Unset(TEnum value) => flags &= ~GetMask(value);

    public readonly bool IsSet(TEnum value) => (flags & GetMask(value)) != 0;

    public readonly bool IsSet(IEnumerable<TEnum> values)
    {
        foreach (var value in values)
            if (!IsSet(value)) return false;
        return true;
    }

    public readonly bool Any(IEnumerable<TEnum> values)
    {
        foreach (var value in values)
            if (IsSet(value)) return true;
        return false;
    }

    public void Flip() => flags = ~flags;

    public readonly bool IsEmpty() => flags == 0;

    public void Clear() => flags = 0;

    public readonly uint Get() => flags;

    public void Merge(FlagSet<TEnum> flagSet) => flags |= flagSet.flags;
}
