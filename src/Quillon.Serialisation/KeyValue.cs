using static Quillon.Serialisation.Wire;

namespace Quillon.Serialisation;

/// <summary>The type of a <see cref="KeyValue"/>, which determines the field that contains its value.</summary>
public enum ValueType : short { String, Int, Float, Bool, Long, Double, DateTime, Duration }

/// <summary>A value with its type and key. It doesn't belong to a root.</summary>
[Record]
public partial class KeyValue : ProtoItem
{
    [F(1, Always)] public string key;
    [F(2)] public string StringValue;
    [F(3, Always)] public ValueType ValueType;
    [F(4)] public float FloatValue;
    [F(5)] public bool BoolValue;
    [F(6)] public int IntValue;
    [F(7)] public long LongValue;
    [F(8)] public double DoubleValue;
    [F(9)] public partial DateTime DateTimeValue { get; set; }
    [F(10)] public partial TimeSpan DurationValue { get; set; }
}

[Record]
public partial class StringKeyStringValuePair : TesselItem
{
    [F(1)] public string key;
    [F(2)] public string value;
}
