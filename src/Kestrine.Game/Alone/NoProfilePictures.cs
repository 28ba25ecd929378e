using Kestrine.Game.Social;

namespace Kestrine.Game.Alone;

/// <summary>Without a server, there are no profile pictures.</summary>
public sealed class NoProfilePictures : IProfilePictures
{
    public void Load(string? storageKey, string url, Action<Texture?> onLoaded) => onLoaded(null);
}
