using Kestrine.Game.Delivery.Files;

namespace Kestrine.Game.Social;

/// <summary>Each picture is downloaded once, and then kept.</summary>
sealed class DownloadedProfilePictures(ImageStorage storage) : IProfilePictures
{
    const int MaxLength = 4 << 20;
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    public async void Load(string? storageKey, string url, Action<Texture?> onLoaded)
    {
        var picture = storageKey is null ? null : storage.GetImage(storageKey);
        if (!picture)
        {
            var answer = await Online.Web.Get(url, Patience, MaxLength);
            picture = answer.IsOk ? await Background.Run(() => Texture.Decode(answer.Body)) : null;
            if (picture && storageKey is not null) storage.StoreImage(answer.Body, storageKey, picture);
        }
        onLoaded(picture);
    }
}
