using Kestrine.Game.Social;

namespace Kestrine.Game.Alone;

/// <summary>There is no server, and nobody has sent any.</summary>
public sealed class NoProfilePictures : IProfilePictures
{
    public void Load(string? storageKey, string url, Action<Texture?> onLoaded) => onLoaded(null);
}
