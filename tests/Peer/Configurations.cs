using System.Security.Cryptography;
using Vantor;

namespace Kestrine.Peer;

/// <summary>
/// The game's configuration as it was. Who plays while the server starts with another one goes on with their own until the next session: the
/// game has it, too, and what has been switched off meanwhile would be refused.
/// </summary>
public sealed class Configurations(string folder)
{
    readonly Lazy<(string Name, byte[] Bytes)> current = new(static () =>
    {
        var bytes = Config.GameConfig.ToBytes();
        return (Convert.ToHexString(SHA256.HashData(bytes))[..32], bytes);
    });

    /// <summary>Answers with its name.</summary>
    public string KeepCurrent()
    {
        var (name, bytes) = current.Value;
        lock (current)
            if (!File.Exists(PathOf(name))) SafeFile.Write(PathOf(name), bytes);
        return name;
    }

    /// <summary>Null when it is the current one, or isn't known any more.</summary>
    public GameConfig? FindEarlier(string name, TesselRoot root) => name.Length == 0 || name == current.Value.Name ? null
        : SafeFile.Read(PathOf(name), bytes => ProtoItem.FromBytes<GameConfig>(bytes, root));

    string PathOf(string name) => Path.Combine(folder, Path.GetFileName(name));
}
