using System.Security.Cryptography;
using System.Text;
using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Social;

/// <summary>Pictures that players have sent to the server, kept on the device once they were loaded.</summary>
public interface IProfilePictures
{
    /// <param name="storageKey">Good for the name of a file.</param>
    /// <param name="onLoaded">Called once, with nothing when the picture couldn't be loaded.</param>
    void Load(string storageKey, string url, Action<Texture?> onLoaded);
}

/// <summary>Decides which picture stands for a player: one of their own, or else the icon that they have chosen.</summary>
public sealed class ProfileImageProvider(
    GameConfig gameConfig, LiveOpsProfileIconConfig profileIconConfig, IDeviceFilterInfoProvider deviceInfo, IProfilePictures pictures)
{
    public readonly record struct ImageData(string ImageKey, string ImageUrl);

    public void SetProfilePicture(StreamableImageUI image, SocialPlayer player, Action? onLoaded = null)
    {
        if (DetermineImageData(player) is not { } own) SetIcon();
        else image.Load(own.ImageKey, show => LoadProfileURL(player, own, texture =>
        {
            if (texture) show(texture);
            else SetIcon();
        }), onLoaded);

        void SetIcon() => image.Load(GetStreamingImageForProfile(player), onLoaded);
    }

    /// <summary>The key comes from another player, so it is made harmless before it gets into an address or a file's name.</summary>
    public ImageData? DetermineImageData(SocialPlayer player)
    {
        if (player.QlCustomImageKey is not { Length: > 0 } key
            || deviceInfo.FindMatch(gameConfig.Config.qlProfilePicturesUrl) is not { Length: > 0 } address) return null;
        return new(
            Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(key))),
            address.Replace("[imageKey]", Uri.EscapeDataString(key), StringComparison.Ordinal));
    }

    /// <summary>Players without a picture get one of the first ones, on every screen the same.</summary>
    public StreamableImage? GetStreamingImageForProfile(SocialPlayer player)
    {
        if (player.Visuals?.profileIcon?.icon is { } chosen) return chosen;
        return profileIconConfig.ProfileIconSettings?.startingProfileIcons is { Length: > 0 } icons
            ? icons[new MorvicRandom(StableHash.Of(player.Clide), 0).Range(0, icons.Length)].icon : null;
    }

    /// <summary>Everybody who shows the player waits for one load.</summary>
    void LoadProfileURL(SocialPlayer player, ImageData data, Action<Texture?> onLoaded)
    {
        var isLoading = player.CustomImageLoadedCallbacks != null;
        (player.CustomImageLoadedCallbacks ??= new()).Add(onLoaded);
        if (!isLoading) pictures.Load(data.ImageKey, data.ImageUrl, texture =>
        {
            var waiting = player.CustomImageLoadedCallbacks;
            player.CustomImageLoadedCallbacks = null;
            waiting?.Dispatch(texture);
        });
    }
}
