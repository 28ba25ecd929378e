/*
 * Folds values one by one into a running hash that starts at 0; as this is a mutable struct,
 * adding to a copy leaves the first one unchanged.
 */
namespace Kestrine.Rules.Tools;

/// <summary>Calculates a hash of a collection, so that a screen can detect changes.</summary>
public struct HashBuilder
{
    const int CombinerValue = 37;

    public int HashCode { get; private set; }

    /// <summary>
    /// The order of the values matters: 1 then 2 gives 1 * 37 + 2 = 39, but 2 then 1 gives 75.
    /// Overflow wraps round.
    /// </summary>
    public int AddInt(int value) => HashCode = unchecked(HashCode * CombinerValue + value);
    public int AddUint(uint value) => AddInt((int)value);
    public int AddBool(bool value) => AddInt(value ? 1 : 0);
    /// <summary>Null leaves the hash unchanged.</summary>
    public int AddUintNullable(uint? value) => value is { } known ? AddUint(known) : HashCode;

    public int AddIntList(IEnumerable<int> values)
    {
        foreach (var value in values) AddInt(value);
        return HashCode;
    }

    public int AddUintList(IEnumerable<uint> values)
    {
        foreach (var value in values) AddUint(value);
        return HashCode;
    }

    public int AddUintNullableList(IEnumerable<uint?> values)
    {
        foreach (var value in values) AddUintNullable(value);
        return HashCode;
    }
}
