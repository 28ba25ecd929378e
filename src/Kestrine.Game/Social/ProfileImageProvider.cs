using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Social;

/// <summary>Decides which picture stands for a player.</summary>
public sealed class ProfileImageProvider(LiveOpsProfileIconConfig profileIconConfig)
{
    public void SetProfilePicture(StreamableImageUI image, SocialPlayer player, Action? onLoaded = null) => image.Load(GetStreamingImageForProfile(player), onLoaded);

    /// <summary>Who has chosen none gets one of the first ones, everywhere the same.</summary>
    public StreamableImage? GetStreamingImageForProfile(SocialPlayer player)
    {
        if (player.Visuals?.profileIcon?.icon is { } chosen) return chosen;
        return profileIconConfig.ProfileIconSettings?.startingProfileIcons is { Length: > 0 } icons
            ? icons[new MorvicRandom(StableHash.Of(player.Clide), 0).Range(0, icons.Length)].icon : null;
    }
}
