using System.Security.Cryptography;
using System.Text;
using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Social;

/// <summary>Loads the pictures that players have sent to the server, and keeps them on the device.</summary>
public interface IProfilePictures
{
    /// <param name="storageKey">The file name under which the picture is kept. If null, it isn't kept.</param>
    /// <param name="onLoaded">Called once, with null if the picture can't be loaded.</param>
    void Load(string? storageKey, string url, Action<Texture?> onLoaded);
}

/// <summary>Chooses the picture that represents a player: one of their own, or else the icon that they have chosen.</summary>
public sealed class ProfileImageProvider(
    GameConfig gameConfig, LiveOpsProfileIconConfig profileIconConfig, IDeviceFilterInfoProvider deviceInfo, IProfilePictures pictures,
    FeatureFlags featureFlags, [Inject(Optional = true)] FacebookHandler? facebook)
{
    public readonly record struct ImageData(string ImageKey, string ImageUrl);

    public void SetProfilePicture(StreamableImageUI image, SocialPlayer player, Action? onLoaded = null)
    {
        if (DetermineImageData(player) is { } own)
            image.Load(own.ImageKey, show => LoadProfileURL(player, own, texture =>
            {
                if (texture) show(texture);
                // By now, the image may be meant for another player.
                else if (image.Wants(own.ImageKey)) SetIcon();
            }), onLoaded);
        // If the configuration has neither an icon nor an empty picture for the player, the image keeps the screen's own picture.
        else if (gameConfig.FrontEndConfig.CallingCardConfig != null || GetStreamingImageForProfile(player) != null) SetIcon();

        void SetIcon() => image.Load(
            GetStreamingImageForProfile(player), gameConfig.FrontEndConfig.CallingCardConfig?.EmptyProfileImage, onLoaded);
    }

    /// <summary>
    /// Returns the picture's URL and storage key, or null if the player has none. The keys come from other players, so they are escaped or
    /// hashed first.
    /// </summary>
    public ImageData? DetermineImageData(SocialPlayer player)
    {
        if (featureFlags is { FacebookProfilePicturesEnabled: true, FacebookEnabled: true }
            && player.FacebookAppScopedId is { Length: > 0 } id
            && GetFbCustomImageUrl(id) is { } facebookAddress) return new(GetStorageKey("fb_" + id), facebookAddress);
        return GetQlCustomImageUrl(player) is { } address ? new(GetStorageKey(player.QlCustomImageKey!), address) : null;
    }

    public string? GetQlCustomImageUrl(SocialPlayer player) => player.QlCustomImageKey is { Length: > 0 } key
        && deviceInfo.FindMatch(gameConfig.Config.qlProfilePicturesUrl) is { Length: > 0 } address
            ? address.Replace("[imageKey]", Uri.EscapeDataString(key), StringComparison.Ordinal) : null;

    /// <summary>Loads a picture without keeping it. The callback isn't called if that fails.</summary>
    public void DownloadFacebookProfileImage(string facebookId, Action<Texture> callback)
    {
        if (GetFbCustomImageUrl(facebookId) is not { } address) return;
        pictures.Load(null, address, picture =>
        {
            if (picture) callback(picture);
            else Logger.WarnCh("comms", "Failed to load facebook profile image using graph api @ ", WithoutToken(address));
        });
    }

    /// <summary>Removes the player's token from a URL for the log. The token may also be before the "?".</summary>
    string WithoutToken(string address)
    {
        var path = address.Split('?')[0];
        return facebook?.AuthToken is { Length: > 0 } token
            ? path.Replace(Uri.EscapeDataString(token), "", StringComparison.Ordinal) : path;
    }

    static string GetStorageKey(string key) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(key)));

    /// <summary>
    /// Returns the URL of a player's Facebook picture, which may contain the user's access token. Null if the connection wouldn't be
    /// secure.
    /// </summary>
    public string? GetFbCustomImageUrl(string facebookId)
    {
        var address = gameConfig.Config.facebookGraphProfileUrl
            .Replace("[facebookId]", Uri.EscapeDataString(facebookId), StringComparison.Ordinal)
            .Replace("[accessToken]", Uri.EscapeDataString(facebook?.AuthToken ?? ""), StringComparison.Ordinal);
        return Online.Web.IsPrivateAddress(address) ? address : null;
    }

    /// <summary>Returns the icon that the player has chosen, or else one of the starting icons, always the same for each player.</summary>
    public StreamableImage? GetStreamingImageForProfile(SocialPlayer player)
    {
        if (player.Visuals?.profileIcon?.icon is { } chosen) return chosen;
        return profileIconConfig.ProfileIconSettings?.startingProfileIcons is { Length: > 0 } icons
            ? icons[new MorvicRandom(StableHash.Of(player.Clide), 0).Range(0, icons.Length)].icon : null;
    }

    /// <summary>Loads a player's picture. Calls for the same player share one load.</summary>
    public void LoadProfileURL(SocialPlayer player, ImageData data, Action<Texture?> onLoaded)
    {
        var isLoading = player.CustomImageLoadedCallbacks != null;
        (player.CustomImageLoadedCallbacks ??= new()).Add(onLoaded);
        if (!isLoading) pictures.Load(data.ImageKey, data.ImageUrl, texture =>
        {
            if (!texture) Logger.WarnCh("comms", "Failed to load profile image @ ", WithoutToken(data.ImageUrl));
            var waiting = player.CustomImageLoadedCallbacks;
            player.CustomImageLoadedCallbacks = null;
            waiting?.Dispatch(texture);
        });
    }
}
