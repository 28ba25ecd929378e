namespace Kestrine.Workshop.Bots;

public static class RemoteControlDefines
{
    public const string Port = "9999";
}

public enum RemoteControlCommandTypes { Ping, Autoplay, StopAutoplay, RunScript }

/// <summary>A message that tells a device what its bot shall do.</summary>
public sealed class RemoteControlPacket
{
    public RemoteControlCommandTypes CommandType { get; set; }
    public KestrineAutoRunnerSetup? AutorunnerSetup { get; set; }
    /// <summary>A script to run.</summary>
    public byte[]? FeatureData { get; set; }

    public RemoteControlPacket() { }
    public RemoteControlPacket(RemoteControlCommandTypes commandType) => CommandType = commandType;
    public RemoteControlPacket(RemoteControlCommandTypes commandType, KestrineAutoRunnerSetup setup) : this(commandType) =>
        AutorunnerSetup = setup;

    public byte[] Serialize() => RemoteControlBytes.Write(writer =>
    {
        writer.Write((int)CommandType);
        if (CommandType == RemoteControlCommandTypes.Autoplay) KestrineAutoRunnerSetup.Serialize(AutorunnerSetup, writer);
        if (CommandType != RemoteControlCommandTypes.RunScript) return;
        var script = FeatureData ?? throw new InvalidOperationException("There is no script to run");
        writer.Write(script.Length);
        writer.Write(script);
    });

    public static RemoteControlPacket Desserialize(byte[] data) => RemoteControlBytes.Read(data, static reader =>
    {
        RemoteControlPacket packet = new((RemoteControlCommandTypes)reader.ReadInt32());
        if (packet.CommandType == RemoteControlCommandTypes.Autoplay)
            packet.AutorunnerSetup = KestrineAutoRunnerSetup.Deserialize(reader);
        if (packet.CommandType == RemoteControlCommandTypes.RunScript)
        {
            var length = reader.ReadInt32();
            ArgumentOutOfRangeException.ThrowIfNegative(length);
            // The stated length may be wrong, so memory is only allocated for data that has arrived.
            packet.FeatureData = reader.ReadBytes((int)Math.Min(length, reader.BaseStream.Length - reader.BaseStream.Position));
        }
        return packet;
    });
}

/// <summary>A device's answer, with its state.</summary>
public sealed class RemoteControlResponsePacket
{
    public string DeviceName { get; set; } = "";
    /// <summary>The player's id.</summary>
    public string Clide { get; set; } = "";
    public bool AutoPlaying { get; set; }
    public int TotalStars { get; set; }
    public KestrineAutoRunnerSetup? AutoRunnerSetup { get; set; }

    public byte[] Serialize() => RemoteControlBytes.Write(writer =>
    {
        writer.Write(DeviceName);
        writer.Write(Clide);
        writer.Write(AutoPlaying);
        writer.Write(TotalStars);
        KestrineAutoRunnerSetup.Serialize(AutoRunnerSetup, writer);
    });

    public static RemoteControlResponsePacket Desserialize(byte[] data) => RemoteControlBytes.Read(data, static reader =>
        new RemoteControlResponsePacket
        {
            DeviceName = reader.ReadString(),
            Clide = reader.ReadString(),
            AutoPlaying = reader.ReadBoolean(),
            TotalStars = reader.ReadInt32(),
            AutoRunnerSetup = KestrineAutoRunnerSetup.Deserialize(reader),
        });
}

static class RemoteControlBytes
{
    public static byte[] Write(Action<BinaryWriter> write)
    {
        using MemoryStream bytes = new();
        using BinaryWriter writer = new(bytes);
        write(writer);
        return bytes.ToArray();
    }

    public static T Read<T>(byte[] data, Func<BinaryReader, T> read)
    {
        using BinaryReader reader = new(new MemoryStream(data));
        return read(reader);
    }
}
