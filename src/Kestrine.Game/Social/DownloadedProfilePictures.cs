using Kestrine.Game.Delivery.Files;
using Kestrine.Online.SignIn;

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
            (picture, var small) = await Background.Run(() => Shrink(answer));
            if (picture && storageKey is not null) storage.StoreImage(small, storageKey, picture);
        }
        onLoaded(picture);
    }

    /// <summary>
    /// Decodes a picture at the size that is shown. The stored copy is small, too, since the next session reads it between two frames.
    /// </summary>
    static (Texture?, byte[]) Shrink(Online.WebAnswer answer) =>
        answer.IsOk && Texture.Decode(answer.Body, SocialPicture.MaxSide) is { } picture ? (picture, picture.EncodePng()) : (null, []);
}
