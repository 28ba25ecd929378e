using Kestrine.Game.Delivery.Files;
using Kestrine.Online.SignIn;

namespace Kestrine.Game.Social;

/// <summary>Downloads each profile picture once, and then keeps it on the device.</summary>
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
    /// Decodes a picture, and scales it down to the size that is shown. Only the small picture is stored, so that the next session loads it
    /// quickly.
    /// </summary>
    static (Texture?, byte[]) Shrink(Online.WebAnswer answer) =>
        answer.IsOk && Texture.Decode(answer.Body, SocialPicture.MaxSide) is { } picture ? (picture, picture.EncodePng()) : (null, []);
}
