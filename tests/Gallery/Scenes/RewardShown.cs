using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>Gems that the player got.</summary>
public class RewardShown : GalleryScene
{
    public override float Duration => 1.2f;

    public override void Build()
    {
        PlayerInterface player = new(static container => container.Bind<RewardElementTexts>().Lazy());
        var screen = player.AddDialog<GenericRewardScreen>("screens/rewards/generic_reward_screen");
        screen.Setup(CreateReward(player));
        screen.Enter();
    }

    protected virtual BaseRewardTemplate CreateReward(PlayerInterface player) =>
        new CurrencyRewardTemplate(player.Root) { Currency = Config.GameConfig.CommonCurrencies.HardCurrency, Amount = 25 };
}

/// <summary>A picture that the player can put on.</summary>
public sealed class CosmeticShown : RewardShown
{
    protected override BaseRewardTemplate CreateReward(PlayerInterface player) =>
        new ProfileIconRewardTemplate(player.Root) { profileIcon = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons[3] };
}

/// <summary>A look of the track, which can be seen on one.</summary>
public sealed class TrackShown : RewardShown
{
    protected override BaseRewardTemplate CreateReward(PlayerInterface player) =>
        new TrackSkinRewardTemplate(player.Root) { trackSkin = Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[^1] };
}
