using System.Security.Cryptography;
using Vantor;

namespace Kestrine.Peer;

/// <summary>
/// Keeps earlier versions of the game's configuration. If the server restarts with a new version, each player keeps the version with which
/// their session began. Their game still uses that version, so it may send commands that the new one would refuse.
/// </summary>
public sealed class Configurations(string folder)
{
    readonly Lazy<(string Name, byte[] Bytes)> current = new(static () =>
    {
        var bytes = Config.GameConfig.ToBytes();
        return (Convert.ToHexString(SHA256.HashData(bytes))[..32], bytes);
    });

    /// <summary>Saves the current configuration, and returns its name.</summary>
    public string KeepCurrent()
    {
        var (name, bytes) = current.Value;
        lock (current)
            if (!File.Exists(PathOf(name))) SafeFile.Write(PathOf(name), bytes);
        return name;
    }

    /// <summary>Returns an earlier configuration, or null if the name is the current one's or its file is missing.</summary>
    public GameConfig? FindEarlier(string name, TesselRoot root) => name.Length == 0 || name == current.Value.Name ? null
        : SafeFile.Read(PathOf(name), bytes => ProtoItem.FromBytes<GameConfig>(bytes, root));

    string PathOf(string name) => Path.Combine(folder, Path.GetFileName(name));
}
