using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>The screen that shows a new reward. In this scene, the reward is gems.</summary>
public class RewardShown : GalleryScene
{
    public override float Duration => 1.2f;

    public override void Build()
    {
        PlayerFixture player = new(static container => container.Bind<RewardElementTexts>().Lazy());
        var screen = player.AddDialog<GenericRewardScreen>("screens/rewards/generic_reward_screen");
        Show(screen, CreateReward(player));
        screen.Enter();
    }

    protected virtual void Show(GenericRewardScreen screen, BaseRewardTemplate reward) => screen.Setup(reward);

    protected virtual BaseRewardTemplate CreateReward(PlayerFixture player) =>
        new CurrencyRewardTemplate(player.Root) { Currency = Config.GameConfig.CommonCurrencies.HardCurrency, Amount = 25 };
}

/// <summary>The reward screen with a new picture for the player's profile.</summary>
public sealed class CosmeticShown : RewardShown
{
    protected override BaseRewardTemplate CreateReward(PlayerFixture player) =>
        new ProfileIconRewardTemplate(player.Root) { profileIcon = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons[3] };
}

/// <summary>The reward screen with a new track skin, which is shown on a track.</summary>
public sealed class TrackShown : RewardShown
{
    protected override BaseRewardTemplate CreateReward(PlayerFixture player) =>
        new TrackSkinRewardTemplate(player.Root) { trackSkin = Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[^1] };
}

/// <summary>The reward screen with different numbers of cards. These cards are worth gems, so gems are shown.</summary>
public sealed class CardsCounted : RewardShown
{
    static readonly int[] counts = [20, 1, 3, 60];

    PlayerFixture player = null!;
    int shown;

    public override float Duration => 4;

    protected override BaseRewardTemplate CreateReward(PlayerFixture player)
    {
        this.player = player;
        return Count(counts[0]);
    }

    public override void Update(float time)
    {
        if ((int)time == shown || time >= counts.Length) return;
        SceneObject.FindAll<RewardElement>()[0].Setup(Count(counts[shown = (int)time]));
    }

    CardRewardTemplate Count(int count) => new(player.Root) { card = Config.GameConfig.Cards[1], amount = count };
}

/// <summary>The reward screen with a banner from a box.</summary>
public sealed class CosmeticOutOfBox : RewardShown
{
    public override float Duration => 3;

    protected override void Show(GenericRewardScreen screen, BaseRewardTemplate reward) => screen.Setup(
        reward, new(reward.Root) { banners = [((CallingCardRewardTemplate)reward).callingCard!] });

    protected override BaseRewardTemplate CreateReward(PlayerFixture player) =>
        new CallingCardRewardTemplate(player.Root) { callingCard = Config.CallingCardsConfigHandle.Data.CallingCards[2] };
}

/// <summary>A new banner lights up among the player's other banners, and then a new emote among their other emotes.</summary>
public sealed class NewAmongOthers : Collection
{
    static CallingCardTemplate[] Banners => Config.CallingCardsConfigHandle.Data.CallingCards;

    static EmojiTemplate[] Emotes => Config.GameConfig.Emojis;

    public override float Duration => 6;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.8f, () => Menus.Resolve<ScreenManager>()!.RequestDialog<CallingCardUnlockedDialog>(static dialog => dialog.Setup(Banners[5]))),
        (3.2f, () => Tap("Continue")),
        (3.8f, () => Menus.Resolve<ScreenManager>()!.RequestDialog<EmoteUnlockedDialog>(static dialog => dialog.Setup(Emotes[5]))),
    ];

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        foreach (var card in Banners[2..9]) session.Resolve<UserCallingCards>()!.Cmd_AddUnlockedCallingCard(card);
        foreach (var emote in Emotes[3..8]) session.Resolve<UserEmojis>()!.Cmd_AddUnlockedEmoji(emote);
        // A second emote is still marked as new.
        session.Resolve<UserRoosters>()!.Cmd_Add(UserEmojis.GetNewRoosterQueryFor(Emotes[6]));
    }
}

/// <summary>The dialog about songs that are disabled for a while.</summary>
public sealed class SongsTakeABreak : Collection
{
    public override float Duration => 2;

    protected override (float Time, Action Do)[] Steps =>
        [(0.8f, () => Menus.Resolve<ScreenManager>()!.RequestDialog<RemovalDialog>(static dialog => dialog.Setup(
            new SongsDisabledTransactionStep(
                Config.GameConfig.Root, Config.SongConfig.Beatmaps.DistinctBy(static song => song.Song).Take(3)
                    .Select(static song => (uint?)song.id)))))];
}

/// <summary>The reward screen with a bought song, whose music plays.</summary>
public sealed class SongBought : Collection
{
    public override float Duration => 3;

    protected override (float Time, Action Do)[] Steps =>
        [(0.8f, () => Menus.Resolve<ScreenManager>()!.RequestDialog<GenericRewardScreen>(static screen => screen.Setup(
            new BeatmapRewardTemplate(Config.GameConfig.Root) { Beatmap = Config.SongConfig.Beatmaps[5] })))];
}
