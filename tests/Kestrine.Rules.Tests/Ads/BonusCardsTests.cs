/*
 * Takes one bonus card reward through its whole life: songs are counted, the offer is seen, the
 * reward is generated, a card is chosen and the cooldown begins. Before most steps, an action that
 * comes too early or is repeated must be refused with its own error code. The order of the calls
 * is therefore the test itself, and moving one changes which code is due.
 */
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Ads;

public class BonusCardsTests : BoxesTest
{
    [Fact]
    public void The_player_can_watch_an_ad_after_some_songs_to_choose_one_of_two_card_rewards()
    {
        // The two fixed cards are alternatives, so only the one at the chosen index is given.
        CardBox.DropCards = new(Root)
        {
            fixedCardsIsChoice = true, fixedOptions = Config.CardPickers,
            fixedCards = [new(Root) { card = GenreCard, count = 2 }, new(Root) { card = CoinCard, count = 50 }],
        };
        Config.VideoAdsProfiles =
        [
            new(Root)
            {
                id = "ads",
                bonusCardSettings = new(Root)
                {
                    enabled = true, numSongPlaysForBonusCards = 2, gachaBox = CardBox, allowedPerDay = -1,
                    cooldown = TimeSpan.FromHours(1), activationDuration = TimeSpan.FromHours(1),
                },
            },
        ];
        Begin();
        var ads = Get<UserVideoAds>();
        ads.Data.ActiveVideoAdsProfile = Config.VideoAdsProfiles[0];
        Do(new RefreshBonusCardsSystem_MorvicAudit());
        ads.Cmd_SongEnded(videoAdsSystemActive: true);
        // The profile asks for two songs, so one isn't enough to see the reward.
        Refuses(3101, new SetHasSeenBonusCardsReward_MorvicAudit());
        ads.Cmd_SongEnded(videoAdsSystemActive: true);
        Refuses(3103, new GenerateBonusCardsRewardInProgress_MorvicAudit());
        Do(new SetHasSeenBonusCardsReward_MorvicAudit());
        Refuses(3104, new OpenBonusCardsRewardGachaBox_MorvicAudit());
        Do(new GenerateBonusCardsRewardInProgress_MorvicAudit());
        Refuses(3102, new GenerateBonusCardsRewardInProgress_MorvicAudit());

        // Indexes start at 0, so 2 lies past the two cards. The refusal leaves the reward open, as
        // the next choice succeeds.
        Refuses(3105, new OpenBonusCardsRewardGachaBox_MorvicAudit { ChoiceIndex = 2 });
        Do(new OpenBonusCardsRewardGachaBox_MorvicAudit { ChoiceIndex = 1 });
        // Index 1 is the coin card with a count of 50, so the coins arrive and the genre card
        // stays at 0.
        Assert.Equal((50, 0), (Balance(Soft), Get<UserCases>().GetCardCountForCase(GenreCase)));
        Assert.Equal((BonusCardsRewardState.Cooldown, null), (ads.Data.BonusCardsState, ads.Data.BonusCardsGachaBoxInProgress));
    }
}
