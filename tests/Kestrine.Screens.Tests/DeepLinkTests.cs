using Kestrine.Rules.Giving;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Tests;

public sealed class DeepLinkTests : MenusTest
{
    int Gems => Session<UserCurrencies>().GetActualValue(Config.GameConfig.CommonCurrencies.HardCurrency);
    static int Given => CountIn(Config.LiveOpsDeeplinkRewardConfigHandle.Data.LiveOpsDeeplinkRewards
        .Single(static link => link.idLabel == "encore").rewards!.Rewards, Config.GameConfig.CommonCurrencies.HardCurrency);
    int Songs => Session<UserBeatmaps>().Songs.Count;

    void TakeEverything() => Until(() =>
    {
        if (IsOpen<PromoRewardClaimDialog>()) Press(Find<PromoRewardClaimDialog>().Object, "Claim");
        else CloseHomePopup();
        return IsHome();
    });

    [Fact]
    public void A_link_gives_its_configured_rewards_only_once()
    {
        var (gems, songs) = (Gems, Songs);
        Assert.False(RewardLinks.TryReceive("https://example.com/deeplinkreward:encore"));
        Assert.False(RewardLinks.TryReceive("deeplinkreward:"));
        Assert.True(RewardLinks.TryReceive("deeplinkreward:encore&Amount=1000"));
        Until(IsOpen<ToasterScreen>);
        Assert.Equal((gems, songs), (Gems, Songs));

        RewardLinks.TryReceive("deeplinkreward:encore");
        Until(IsOpen<PromoRewardClaimDialog>);
        TakeEverything();
        Assert.Equal((gems + Given, songs + 1), (Gems, Songs));
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());

        Until(() => !IsOpen<ToasterScreen>());
        RewardLinks.TryReceive("deeplinkreward:encore");
        Until(IsOpen<ToasterScreen>);
        Frames(30);
        Assert.True(IsHome());
        Assert.Equal((gems + Given, songs + 1), (Gems, Songs));
    }

    /// <summary>The link is still valid when the game receives it, but has expired when the rules check it.</summary>
    [Fact]
    public void A_link_that_expires_while_it_is_processed_gives_nothing()
    {
        Config.GameConfig.Root.GetDb<LiveOpsDeeplinkRewardConfig>()!.LiveOpsDeeplinkRewards[0].endTime = Time.UtcNow.AddSeconds(1);
        RewardLinks.TryReceive("deeplinkreward:encore");
        Time.UtcNow += TimeSpan.FromSeconds(2);
        Session<DeeplinkClaims>().Update();
        Until(IsOpen<ToasterScreen>);
        Assert.Contains(
            Find<ToasterScreen>().Object.GetAllInChildren<TamberText>(), static line => line.Text == Lang.Tran("link-over-title"));
    }

    [Fact]
    public void A_link_reward_received_on_another_tab_is_given_at_home()
    {
        var gems = Gems;
        Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Shop));
        Until(IsOpen<ShopScreen>);
        RewardLinks.TryReceive("deeplinkreward:encore");
        Until(IsOpen<ToasterScreen>);
        Assert.Equal(gems, Gems);
        Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Main));
        Until(IsOpen<PromoRewardClaimDialog>);
        TakeEverything();
        Assert.Equal(gems + Given, Gems);
    }

    [Fact]
    public void A_link_with_an_unmet_requirement_says_what_is_missing()
    {
        var root = Config.GameConfig.Root;
        RequireBeatmapsOwnedCount songs = new(root) { comparer = ComparisonOperator.GreaterThanOrEqual, count = 99 };
        root.GetDb<LiveOpsDeeplinkRewardConfig>()!.LiveOpsDeeplinkRewards[0].claimRequirements = [new(root) { requirements = [songs] }];
        var settings = Config.GameConfig.RequirementLangSettings;
        settings.requireBeatmapsOwnedCount = Rewrite("link-over-text", "win [comparer] songs");
        settings.comparerStringGreaterThanOrEqual = Rewrite("link-over-title", "at least [number]");
        Rewrite("link-later-text", "First [requirement]");

        RewardLinks.TryReceive("deeplinkreward:encore");
        Until(() => IsOpen<ToasterScreen>()
            && Find<ToasterScreen>().Object.GetAllInChildren<TamberText>().Any(static line => line.Text == "First win at least 99 songs"));

        static Translation Rewrite(string id, string text)
        {
            var entry = Config.LangConfig.GetTranslationById(id)!;
            foreach (var language in entry.translations) language.value = text;
            return entry;
        }
    }
}

/// <summary>Links that arrive in a session before home has opened.</summary>
public sealed class EarlyDeepLinkTests() : SessionTest
{
    [Fact]
    public void A_link_reward_is_recorded_in_the_profile_at_once()
    {
        RewardLinks.TryReceive("deeplinkreward:encore");
        Frames(3);
        Assert.Single(Session<DeeplinkRewardSystem>().GetAllRewardsToBeCollected()!);
    }

    [Fact]
    public void Home_says_that_a_links_song_no_longer_exists_only_after_all_other_popups_have_closed()
    {
        RewardLinks.TryReceive("deeplinkreward:encore");
        Frames(3);
        var present = Session<DeeplinkRewardSystem>().GetAllRewardsToBeCollected()![0].rewardTemplate!;
        var song = Config.SongConfig.Beatmaps.First(song => !Session<UserBeatmaps>().IsOwned(song));
        song.Song!.LegalState = LegalState.Internal;
        present.rewards!.Rewards = [new BeatmapRewardTemplate(present.Root) { Beatmap = song }];
        var text = Config.LangConfig.GetTranslationById("link-over-text")!;
        foreach (var language in text.translations) language.value = "[item] is gone";
        Config.GameConfig.DeeplinkRewardSettings.toasterCannotCollectRewardBeatmapRemoved =
            new(present.Root) { Title = Config.LangConfig.GetTranslationById("link-over-title"), Message = text };

        Session<RestoredIAPQueue>().PurchaseDropped();
        LeaveForHome();
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..] && !Session<InteractionLocker>().Locked);
        // Waits so long that a message about the link would have appeared and disappeared.
        for (var i = 0; i < 60; i++)
        {
            Frames(15);
            Assert.False(IsTold());
        }
        Press(SceneObject.FindAll<PopupScreen>()[0].Object, "ButtonA");
        Until(IsTold);

        bool IsTold() => IsOpen<ToasterScreen>() && Find<ToasterScreen>().Object.GetAllInChildren<TamberText>()
            .Any(line => line.Text == Lang.Tran(song.Song.SongTitleLoc) + " is gone");
    }
}
