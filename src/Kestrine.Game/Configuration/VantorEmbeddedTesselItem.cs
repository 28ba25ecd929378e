namespace Kestrine.Game.Configuration;

/// <summary>Holds a configuration record that is stored in a template, as JSON.</summary>
public abstract class AbstractVantorEmbeddedTesselItem : Component
{
    [Authored] protected string JsonBlob = "";

    /// <summary>Returns a replacement for a record that can't be deserialised. Without a handler, a warning is logged.</summary>
    public static Func<Type, Exception, ProtoItem?>? JsonDeserializeFailedHandle;

    public abstract ProtoItem? Item { get; set; }
    public abstract Type ItemBaseType { get; }
    public abstract void LoadFromJsonBlob();
    public abstract void SaveToJsonBlob(ProtoItem? item);
}

public class VantorEmbeddedTesselItem<T> : AbstractVantorEmbeddedTesselItem where T : ProtoItem
{
    T? typedItem;

    public override Type ItemBaseType => typeof(T);

    public override ProtoItem? Item
    {
        get => TypedItem;
        set => typedItem = value as T;
    }

    /// <summary>The record, which is deserialised on first access.</summary>
    public T? TypedItem
    {
        get
        {
            if (typedItem != null || JsonBlob == "") return typedItem;
            try
            {
                LoadFromJsonBlob();
            }
            catch (Exception e)
            {
                if (JsonDeserializeFailedHandle is { } replace) typedItem = replace(typeof(T), e) as T;
                else EngineLog.Warning($"Failed to deserialize {JsonBlob} --Error:{e}");
            }
            return typedItem;
        }
    }

    public override void LoadFromJsonBlob() =>
        typedItem = JsonBlob == "" ? null : TesselJson.Deserialize<T>(JsonBlob, resolveOneOfs: true);

    public override void SaveToJsonBlob(ProtoItem? item)
    {
        Item = item;
        JsonBlob = item == null ? "" : TesselJson.Serialize(item);
    }
}

/// <summary>Marks a component's field that contains the id of a configuration row.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class VantorReferenceAttribute(Type configType, Type? tableType = null, string tableField = "") : Attribute
{
    public Type ConfigType { get; } = configType;
    public Type? TableType { get; } = tableType;
    public string TableField { get; } = tableField;
}
