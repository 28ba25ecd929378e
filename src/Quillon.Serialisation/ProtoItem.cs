namespace Quillon.Serialisation;

/// <summary>
/// A record that reads and writes itself field by field. The code for this is generated; see <see cref="RecordAttribute"/>.
/// </summary>
public abstract class ProtoItem
{
    /// <summary>Returns the generated object that creates records of this type.</summary>
    protected abstract TypeConstructors GetConstructors();

    public virtual void Read(ProtoInput input)
    {
        while (input.ReadFieldHeader() is var field and not 0)
            ReadKey(field, input);
    }

    /// <summary>Reads the field's value, or skips it if the field is unknown.</summary>
    protected abstract void ReadKey(int field, ProtoInput input);

    /// <summary>Writes the fields in ascending order. The record's own tag and length are written by the record that contains it.</summary>
    public abstract void Write(ProtoOutput output);

    /// <summary>Returns a copy of the record, with all fields that are encoded.</summary>
    public virtual ProtoItem DeepCopy() => ProtoInput.Decode(ToBytes(), GetConstructors(), null);

    public byte[] ToBytes() => ProtoOutput.ToBytes(this);

    public uint ComputeCrc32() => ProtoOutput.ComputeCrc32(this);

    public void ToStream(Stream stream) => stream.Write(ToBytes());

    public static ProtoItem FromBytes(byte[] bytes, Type type, TesselRoot? root = null) => ProtoInput.FromBytes(bytes, type, root);

    public static T FromBytes<T>(byte[] bytes, TesselRoot? root = null) where T : ProtoItem => ProtoInput.FromBytes<T>(bytes, root);

    public static T FromStream<T>(Stream stream, TesselRoot? root = null) where T : ProtoItem => ProtoInput.FromStream<T>(stream, root);
}
