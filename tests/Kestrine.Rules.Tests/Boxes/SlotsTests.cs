namespace Kestrine.Rules.Tests.Boxes;

public class SlotsTests : BoxesTest
{
    [Fact]
    public void Coins_beyond_the_limit_of_a_slot_go_into_the_next_slot()
    {
        Begin();
        Earn(40);
        var steps = Earn(250).FindAllStepsOfType<CampaignGachaBoxSlotTransactionStep>();
        Assert.Equal([100, 100, 90], SlotState.slots.Select(slot => slot.currentAmount));
        Assert.Equal([(40, 60), (0, 100), (0, 90)], steps.Select(step => (step.AmountBefore, step.AmountGained)));
        Assert.Equal([true, true, false], SlotState.slots.Select(slot => slot.gachaBox?.beatmapSelection?.beatmaps.Count == 1));
        // Each box gets a different song.
        Assert.NotEqual(
            SlotState.slots[0].gachaBox!.beatmapSelection!.beatmaps[0], SlotState.slots[1].gachaBox!.beatmapSelection!.beatmaps[0]);

        Earn(60);
        Assert.Equal([100, 100, 100], SlotState.slots.Select(slot => slot.currentAmount));
        Assert.Equal(350, Balance(Soft));
    }

    [Fact]
    public void Coins_in_a_slot_count_as_new_only_if_they_were_earned_in_a_play()
    {
        Begin();
        var slot = SlotState.slots[0].template!;
        Get<IRewardSystem>().AddRewardFromTemplate(new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = 30 },
            Get<IRewardSystem>().CreateTransaction(RewardSource.StarMilestone), null);
        Assert.Equal(
            (30, 30), (Get<CampaignGachaBoxesSystem>().GetCurrentAmount(slot), Get<CampaignGachaBoxesSystem>().GetLastSeenAmount(slot)));
        Earn(20);
        Assert.Equal(
            (50, 30), (Get<CampaignGachaBoxesSystem>().GetCurrentAmount(slot), Get<CampaignGachaBoxesSystem>().GetLastSeenAmount(slot)));
    }

    [Fact]
    public void A_slot_removed_from_the_configuration_keeps_its_box_in_case_the_slot_returns()
    {
        Begin();
        Earn(140);
        var promised = SlotState.slots[0].gachaBox!.beatmapSelection!.beatmaps[0];
        Config.CampaignGachaBoxesSettings.slots = Slots[1..];
        Begin();
        Get<GachaBoxSystem>().CalculateCampaignSongsAndAllocatedSongs(out var songsToWin, out _);
        Assert.Contains(promised, songsToWin);
        Earn(500);
        Assert.Equal([100, 100, 100], SlotState.slots.Select(slot => slot.currentAmount));
        Win(Beatmaps);
        Assert.Equal(3, SlotState.slots.Count);

        Config.CampaignGachaBoxesSettings.slots = Slots;
        Begin();
        // The player owns the promised song by now.
        Assert.Null(SlotState.slots[0].gachaBox?.beatmapSelection?.beatmaps.Find(song => song == promised));
    }

    [Fact]
    public void A_box_can_be_opened_when_its_countdown_has_ended()
    {
        Begin();
        Earn(200);
        Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Refuses(2504, new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        Now += TimeSpan.FromMinutes(5) - TimeSpan.FromMilliseconds(1);
        Refuses(2506, new OpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Now += TimeSpan.FromMilliseconds(1);
        var promised = SlotState.slots[0].gachaBox!.beatmapSelection!.beatmaps[0];
        Reload();
        Do(new OpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Assert.True(Owns(promised));
        Assert.Single(Profile.beatmaps!.beatmaps);
        Assert.Equal((0, false, null), (SlotState.slots[0].currentAmount, SlotState.slots[0].countingDown, SlotState.slots[0].gachaBox));
        Refuses(2506, new OpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
    }

    [Fact]
    public void The_rest_of_a_countdown_can_be_skipped_for_gems()
    {
        Begin();
        Earn(200);
        Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Get<UserCurrencies>().Increase(Hard, 5, null);
        Now += TimeSpan.FromMinutes(1);
        Get<IMorvicAnalytics>().Enabled = true;
        // Skipping the remaining four minutes costs 2.4 gems, rounded to 2.
        Do(new SkipOpeningOfCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Assert.Equal(3, Balance(Hard));
        var report = Assert.Single(
            Events.OfType<MorvicAnalyticEvent>(), evt => Equals(evt.Attributes.GetValueOrDefault("ig_item"), "skipTimer"));
        // Like every report, this one contains the balance after the payment.
        Assert.Equal(3, report.Attributes[UserCurrencies.GetBalanceAttribute(Hard)]);
        Assert.Single(Profile.beatmaps!.beatmaps);

        // No countdown runs: the second box has none to skip, but may start one.
        Refuses(2508, new SkipOpeningOfCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        Now += TimeSpan.FromMinutes(5) + TimeSpan.FromSeconds(9);
        // The countdown has ended just before the player tapped the button.
        Do(new SkipOpeningOfCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        Assert.Equal(3, Balance(Hard));
        Assert.Equal(2, Profile.beatmaps.beatmaps.Count);
    }

    [Fact]
    public void Coins_from_a_skipped_box_do_not_shorten_the_next_countdown()
    {
        Config.FeatureFlags.AutoQueueEnabled = new(Root) { id = "all", matches = [new(Root)] };
        Config.GachaBoxSettings.GachaBoxPriority = [CardBox];
        CardBox.DropCards!.fixedCards = [new(Root) { card = CoinCard, count = 50 }];
        CardBox.DropCards.fixedOptions = Config.CardPickers;
        Begin();
        Get<UserCurrencies>().Increase(Hard, 10, null);
        Earn(150);
        Now += TimeSpan.FromMinutes(4);
        Do(new SkipOpeningOfCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        // The coins from this box have filled the second slot, whose countdown begins only now.
        Assert.Equal(Now + CardBox.CampaignBoxCountdownDuration, SlotState.slots[1].countingDownEndTime);
    }

    /// <summary>Earlier, some refusals to open a box came only after the player had paid, or after the box was gone.</summary>
    [Fact]
    public void A_box_that_cannot_be_opened_costs_nothing()
    {
        Config.GachaBoxSettings.GachaBoxPriority = [WishlistBox];
        Config.WishlistSettings.minimumNumLikedBeatmapsToOpenWishlistBox = 3;
        Begin();
        Earn(200);
        Assert.Equal(WishlistBox, SlotState.slots[0].gachaBox!.box);
        // No song is liked yet.
        Refuses(2602, new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Get<UserCurrencies>().Increase(Hard, 2, null);
        Refuses(2602, new PayToForceOpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });

        SlotState.slots[1].gachaBox = Get<GachaBoxSystem>().GenerateGachaBox(SongBox);
        Refuses(1001, new PayToForceOpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        Get<UserCurrencies>().Increase(Hard, 10, null);
        var song = SlotState.slots[1].gachaBox!.beatmapSelection!.beatmaps[0].Song!;
        song.LegalState = LegalState.Internal;
        Refuses(1900, new PayToForceOpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        song.LegalState = LegalState.Approved;
        Do(new PayToForceOpenCampaignGachaBox_MorvicAudit { slotTemplate = Slots[1] });
        Assert.Equal(9, Balance(Hard));
    }
}
