namespace Kestrine.Model.Common;

public enum ComparisonOperator
{
    None = 0,
    Equal = 1,
    NotEqual = 2,
    LessThan = 3,
    LessThanOrEqual = 4,
    GreaterThan = 5,
    GreaterThanOrEqual = 6,
    EveryNth = 7,
    EveryLastNth = 8,
}

/// <summary>Whether a condition requires something to be true or false. Any accepts both.</summary>
public enum YesNoAny : byte { Any, Yes, No }
