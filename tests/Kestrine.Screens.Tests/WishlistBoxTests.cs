using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Tests;

/// <summary>A box of wishes that the player has won, but has no wishes for.</summary>
public sealed class WishlistBoxTests : MenusTest
{
    static Quillon.Serialisation.TesselRoot Root => Config.GameConfig.Root;
    IMorvicClient Client => Session<IMorvicClient>();
    int Gems => Session<UserCurrencies>().GetActualValue(Config.GameConfig.CommonCurrencies.HardCurrency);
    bool IsBoxWaiting => Session<UserTransactions>().GetUnseenSteps<LikeSongsToOpenWishlistTransactionStep>().Any();

    void Give(params IEnumerable<BaseRewardTemplate> rewards)
    {
        var system = Session<IRewardSystem>();
        system.AddRewardsFromTemplate(rewards, system.CreateTransaction(RewardSource.ClaimableReward), null)!.Complete();
    }

    void GiveWishlistBox() => Give(new GachaBoxRewardTemplate(Root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "wishlist") });

    [Fact]
    public void It_asks_for_them_as_soon_as_the_box_that_brought_it_has_been_seen()
    {
        Client.Execute(new Cheat_MorvicAudit(Root) { cheat = CheatType.ForceGachaBox, value1 = (int)Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song").id });
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        Client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(Root) { slotTemplate = slot });
        SkipTime(TimeSpan.FromDays(1));
        GiveWishlistBox();
        Menus<CampaignGachaBoxOpener>().StartOpening(slot);
        Until(() =>
        {
            if (IsOpen<OpenCaseFlow>()) Find<OpenCaseFlow>().OnBackButton();
            return IsOpen<NotEnoughLikesForWishlistBoxDialog>();
        });
        Assert.True(IsBoxWaiting);
    }

    [Fact]
    public void It_pays_who_has_every_song()
    {
        Give(Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().ToList().Select(static song => new BeatmapRewardTemplate(Root) { Beatmap = song }));
        Client.Execute(new MarkTransactionStepSeen_MorvicAudit(Root) { uids = [.. Session<UserTransactions>().GetAllSteps().Select(static step => step.Uid)] });
        var before = Gems;
        GiveWishlistBox();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() => !IsBoxWaiting);
        Assert.True(Gems > before);
    }
}
