using Kestrine.Game.Commands;
using Kestrine.Game.UI.Images;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Tests;

/// <summary>A wishlist box that the player has won without having liked enough songs.</summary>
public sealed class WishlistBoxTests : MenusTest
{
    static Quillon.Serialisation.TesselRoot Root => Config.GameConfig.Root;
    IMorvicClient Client => Session<IMorvicClient>();
    int Gems => Session<UserCurrencies>().GetActualValue(Config.GameConfig.CommonCurrencies.HardCurrency);
    bool IsBoxWaiting => Session<UserTransactions>().GetUnseenSteps<LikeSongsToOpenWishlistTransactionStep>().Any();

    IEnumerable<StarMilestoneTemplate> BoxesAhead => Session<UserStarMilestones>().StarMilestones.Where(
        static milestone => milestone.starsRequired > StarsOf("theatre") && milestone.reward is GachaBoxRewardTemplate);

    /// <summary>Only players who have reached the theatre are given cards for the wishlist case.</summary>
    public WishlistBoxTests() => ClimbTo("theatre");

    void Give(params IEnumerable<BaseRewardTemplate> rewards)
    {
        var system = Session<IRewardSystem>();
        system.AddRewardsFromTemplate(rewards, system.CreateTransaction(RewardSource.ClaimableReward), null)!.Complete();
    }

    /// <summary>If the case opened without wishes, the cards would be used up for gems instead of a song.</summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void A_complete_wishlist_case_opens_only_when_the_player_has_enough_wishes(bool wishes, bool wildCard)
    {
        var card = Config.GameConfig.Cards.First(static card => card.GiveLikedSong);
        var caseTemplate = Session<CasesSystem>().GetCaseForCard(card)!;
        var cases = Session<UserCases>();
        cases.Data.cards.Add(new(Root) { caseTemplate = caseTemplate, count = cases.GetCardCountRequiredToOpenCase(caseTemplate) - 1 });
        if (wildCard)
        {
            card = Config.GameConfig.Cards[^1];
            card.CaseChoices = [caseTemplate];
        }
        Give(new CardRewardTemplate(Root) { card = card, amount = 1 });
        var gems = Gems;
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() =>
        {
            if (wildCard && IsOpen<OpenCaseFlow>())
                foreach (var button in Find<OpenCaseFlow>().Object.GetAllInChildren<UIButton>()) button.OnTapped();
            return IsOpen<NotEnoughLikesForWishlistBoxDialog>();
        });

        var songs = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3).ToList();
        Press(Find<NotEnoughLikesForWishlistBoxDialog>().Object, wishes ? "Choose" : "Cross");
        if (wishes)
        {
            Until(IsOpen<SongCollectionScreen>);
            // The screen can't be left by accident.
            PressBack();
            Assert.True(IsOpen<SongCollectionScreen>());
            Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(Root) { toAdd = [.. songs] });
            Find<SongCollectionScreen>().Close();
        }
        Until(() =>
        {
            AcceptFromBox();
            return IsHome();
        });
        Assert.Equal(wishes, songs.Exists(Session<UserBeatmaps>().IsOwned));
        Assert.Equal(!wishes, Session<UserTransactions>().GetUnseenSteps<GachaBoxTransactionStep>().Any());
        Assert.Equal(gems, Gems);
        if (wishes) return;
        LeaveForHome();
        Until(IsOpen<NotEnoughLikesForWishlistBoxDialog>);
    }

    /// <summary>Rewards further along the road can still be claimed.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_wishlist_box_on_the_star_road_is_given_only_when_the_player_has_enough_wishes(bool wishes)
    {
        var boxes = BoxesAhead.Take(2).ToList();
        ((GachaBoxRewardTemplate)boxes[0].reward!).GachaBox =
            Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist");
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, boxes[1].starsRequired);
        // A single wish isn't enough.
        var songs = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3).ToList();
        Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(Root) { toAdd = [songs[0]] });
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<NotEnoughLikesForWishlistBoxDialog>);
        Assert.False(Session<UserStarMilestones>().HasClaimed(boxes[0]));
        Press(Find<NotEnoughLikesForWishlistBoxDialog>().Object, wishes ? "Choose" : "Cross");
        if (wishes)
        {
            Until(IsOpen<SongCollectionScreen>);
            Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(Root) { toAdd = [.. songs.Skip(1)] });
            Find<SongCollectionScreen>().Close();
        }
        Until(() =>
        {
            AcceptFromBox();
            return Session<UserStarMilestones>().HasClaimed(boxes[1]);
        });
        Assert.Equal(wishes, Session<UserStarMilestones>().HasClaimed(boxes[0]));
    }

    /// <returns>The milestone of the star road that gives the box.</returns>
    StarMilestoneTemplate ReachWishlistBox()
    {
        var milestone = BoxesAhead.First();
        ((GachaBoxRewardTemplate)milestone.reward!).GachaBox =
            Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist");
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, milestone.starsRequired);
        return milestone;
    }

    /// <summary>While the player chooses songs for the wishlist, the same list also offers songs for sale.</summary>
    [Fact]
    public void Players_can_continue_to_choose_wishes_after_they_closed_an_offer()
    {
        ReachWishlistBox();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<NotEnoughLikesForWishlistBoxDialog>);
        Press(Find<NotEnoughLikesForWishlistBoxDialog>().Object, "Choose");
        Until(() => IsOpen<SongCollectionScreen>() && !Session<InteractionLocker>().Locked);
        Menus<SongCollectionController>().ShowOffer(Session<ThemedBoxesShopSystem>().GetShopItemsNow()[0]);
        Until(() => FindOpen<ShopItemDetailsDialog>() && !Session<InteractionLocker>().Locked);
        FindOpen<ShopItemDetailsDialog>()!.Close();
        Until(() => !FindOpen<ShopItemDetailsDialog>());
        Frames(60);
        Assert.True(IsOpen<SongCollectionScreen>());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Tapping_a_wishlist_box_on_the_star_road_asks_for_wishes_first(bool wishes)
    {
        var milestone = ReachWishlistBox();
        Menus<StarMilestonesScreenController>().Show();
        Until(() => IsOpen<ProfileScreen>() && !Find<ProfileScreen>().StartMilestoneScreen!.IsBusy);
        Press(Find<ProfileScreen>().Object.GetAllInChildren<StarMilestonesScreenElement>()
            .First(element => element.Milestone == milestone).Object, "Card");
        Until(IsOpen<NotEnoughLikesForWishlistBoxDialog>);
        Assert.False(Session<UserStarMilestones>().HasClaimed(milestone));
        Press(Find<NotEnoughLikesForWishlistBoxDialog>().Object, wishes ? "Choose" : "Cross");
        if (wishes)
        {
            Until(IsOpen<SongCollectionScreen>);
            Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(
                Root) { toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3)] });
            Find<SongCollectionScreen>().Close();
        }
        Until(() => !Find<ProfileScreen>().StartMilestoneScreen!.IsBusy);
        Assert.Equal(wishes, Session<UserStarMilestones>().HasClaimed(milestone));
    }

    /// <summary>Only the liked song is left to win, so a single wish must be enough.</summary>
    [Fact]
    public void A_wishlist_box_in_a_slot_opens_with_one_wish_if_only_one_song_is_left_to_win()
    {
        var slots = Session<CampaignGachaBoxesSystem>();
        var slot = slots.GetActiveSlots()[0].template!;
        ForceBox("wishlist");
        var songs = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList();
        Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(Root) { toAdd = [songs[0]] });
        Give(songs.Skip(1).Select(static song => new BeatmapRewardTemplate(Root) { Beatmap = song }));
        Set(slots.GetCurrencyToSkip(), 10_000);
        Assert.Equal("wishlist", slots.GetGachaBox(slot)?.box?.idLabel);
        Menus<CampaignGachaBoxesVisualController>().SkipSlot(slot);
        Assert.True(Session<UserBeatmaps>().IsOwned(songs[0]));
    }

    /// <summary>The same screen is reused for the next reward, which may be another song.</summary>
    [Fact]
    public void Hearts_fly_around_a_song_only_if_it_comes_from_a_wishlist_box()
    {
        Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(
            Root) { toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3)] });
        Assert.True(ShowsHearts(new GachaBoxRewardTemplate(
            Root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist") }));
        Assert.False(ShowsHearts(new BeatmapRewardTemplate(
            Root) { Beatmap = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First() }));

        bool ShowsHearts(BaseRewardTemplate reward)
        {
            Give(reward);
            Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
            Until(IsOpen<OpenCaseFlow>);
            var isSeen = false;
            Until(() =>
            {
                if (!IsOpen<OpenCaseFlow>()) return IsHome();
                isSeen |= Find<OpenCaseFlow>().Object.GetInChildren<SparkBurst>();
                Find<OpenCaseFlow>().OnBackButton();
                return false;
            });
            return isSeen;
        }
    }

    [Fact]
    public void A_wishlist_box_gives_gems_if_the_player_owns_every_song()
    {
        Give(Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList()
            .Select(static song => new BeatmapRewardTemplate(Root) { Beatmap = song }));
        SeeEverything();
        var before = Gems;
        Give(new GachaBoxRewardTemplate(
            Root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist") });
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() => !IsBoxWaiting);
        Assert.True(Gems > before);
    }
}
