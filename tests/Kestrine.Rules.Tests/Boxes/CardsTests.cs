/*
 * Tests how cards are claimed from boxes and how enough of them open a case. Some tests hand cards
 * directly to UserCases through a CardsClaimedTransactionStep, others open a whole box with Open
 * and then claim its cards by the Uid of the returned step. BoxOf makes a box with known cards, so
 * that the result doesn't depend on chance. The numbers rest on the case counts, the three-card
 * picker and the seven replacement gems set up in BoxesTest.
 */
namespace Kestrine.Rules.Tests.Boxes;

public class CardsTests : BoxesTest
{
    /// <summary>
    /// Gives the box as a shop reward, which opens it when the transaction completes, and returns
    /// its step. The Uid of that step is what a later claim has to name. Cards that need a choice
    /// are still unclaimed at this point.
    /// </summary>
    GachaBoxTransactionStep Open(GachaBoxTemplate box)
    {
        var rewards = Get<IRewardSystem>();
        var transaction = rewards.CreateTransaction(RewardSource.ShopItemList);
        rewards.AddRewardFromTemplate(new GachaBoxRewardTemplate(Root) { GachaBox = box }, transaction, null);
        transaction.Complete();
        return transaction.FindStepsForType<GachaBoxTransactionStep>(YesNoAny.Any).First();
    }

    /// <summary>
    /// Call it before Begin, as it replaces the list of box templates. Id 9 is free among the
    /// shared boxes, and the order of the cards is the order that claimOption counts, from zero.
    /// </summary>
    GachaBoxTemplate BoxOf(bool isChoice, params (CardTemplate Card, int Count)[] cards)
    {
        GachaBoxTemplate box = new(Root)
        {
            id = 9, idLabel = "fixed", PopulationSetting = GachaBoxPopulationSettingType.WhenOpened, Cadence = [new(Root)],
            DropCards = new(Root)
            {
                fixedCardsIsChoice = isChoice, fixedOptions = Config.CardPickers,
                fixedCards = [.. cards.Select(entry => new CardAndCountTO(Root) { card = entry.Card, count = entry.Count })],
            },
        };
        Config.GachaBoxTemplates = [SongBox, LateBox, WishlistBox, CardBox, box];
        return box;
    }

    [Theory]
    [InlineData(8, 2, 0)]
    // If no song is left to win, the case gives gems instead.
    [InlineData(0, 0, 14)]
    public void Enough_cards_open_a_case(int songsLeft, int songsWon, int hardWon)
    {
        // With 8 songs left, Skip(8) wins nothing beforehand; with 0 left, it wins all of them.
        Begin();
        var beatmaps = Get<UserBeatmaps>();
        Win(Beatmaps.Skip(songsLeft));
        // Counted after the songs above are won, so the difference below holds only songs that
        // came from cases.
        var owned = beatmaps.Songs.Count;
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.ShopItemList);
        CardsClaimedTransactionStep step = new(new(Root), 0);
        transaction.AddStep(step);
        var cases = Get<UserCases>();
        cases.Cmd_ClaimCard(new(Root) { card = GenreCard, count = 4 }, step);
        cases.Cmd_ClaimCard(new(Root) { card = GenreCard, count = 17 }, step);
        // 4 cards are too few for the first case. With 17 more there are 21, which pay for 5 and
        // 10 and leave 6 towards 20. Counts and rewards change right away, before the transaction
        // is completed.
        Assert.Equal((6, 20), (cases.GetCardCountForCase(GenreCase), cases.GetCardCountRequiredToOpenCase(GenreCase)));
        Assert.Equal((songsWon, hardWon), (beatmaps.Songs.Count - owned, Balance(Hard)));
        transaction.Complete();
        // The player hasn't been shown either claim yet, so the last seen numbers are still those from before the first claim.
        Assert.Equal((0, 5), (cases.GetLastSeenCardCountForCase(GenreCase), cases.GetLastSeenCardCountRequiredToOpenCase(GenreCase)));
    }

    [Fact]
    public void Cards_are_kept_when_a_case_has_nothing_left_to_give()
    {
        // Without a replacement for songs, the case has nothing to give once all songs are won.
        // The 17 cards would otherwise open two cases, but stay untouched, and so does the first
        // count of 5.
        Config.CaseSettings.songRewardReplacements = [];
        Begin();
        Win(Beatmaps);
        CardsClaimedTransactionStep step = new(new(Root), 0);
        Get<IRewardSystem>().CreateTransaction(RewardSource.ShopItemList).AddStep(step);
        Get<UserCases>().Cmd_ClaimCard(new(Root) { card = GenreCard, count = 17 }, step);
        Assert.Equal(
            (17, 5), (Get<UserCases>().GetCardCountForCase(GenreCase), Get<UserCases>().GetCardCountRequiredToOpenCase(GenreCase)));
    }

    /// <summary>The player's case opens with three more cards, and then needs 12 for the next song.</summary>
    [Theory]
    [InlineData(1, 5, 5)]
    [InlineData(1, 20, 14)]
    [InlineData(0, 20, 2)]
    public void No_more_cards_are_given_than_the_remaining_songs_need(int songsLeft, int offered, int given)
    {
        // The limit is one card short of opening a case that has no song. With 7 cards held, 3
        // open the first case, so without songs 2 still fit. With one song left, 3 + 11 = 14 fit,
        // as a 15th would open the second case.
        GenreCase.countRequiredToOpenCase = [10, 12, 14];
        Begin();
        Win(Beatmaps.Skip(songsLeft));
        Profile.cases!.cards = [new(Root) { caseTemplate = GenreCase, count = 7 }];
        Assert.Equal(offered == given, Get<CardGachaBoxSystem>().CanGiveAllCards(GenreCard, offered));
        Assert.True(Get<CardGachaBoxSystem>().CanGiveAllCards(GenreCard, given));
        // The second condition switches this check off where the whole offer fits, because there
        // even more cards might be allowed.
        Assert.False(Get<CardGachaBoxSystem>().CanGiveAllCards(GenreCard, given + 1) && offered > given);
    }

    [Fact]
    public void A_card_can_be_chosen_only_once_and_only_among_those_offered()
    {
        var box = BoxOf(isChoice: true, (GenreCard, 3), (CoinCard, 50));
        Begin();
        var step = Open(box);
        // Opening a box with a choice gives nothing yet.
        Assert.Equal((0, 0), (Balance(Soft), Get<UserCases>().GetCardCountForCase(GenreCase)));
        Reload();
        Refuses(1000, new ClaimCards_MorvicAudit { transactionId = step.Uid + 100 });
        // The options are 0 and 1, so 2 is just past the end. A refused claim leaves the choice
        // open for the next one.
        Refuses(6003, new ClaimCards_MorvicAudit { transactionId = step.Uid, claimOption = 2 });
        Do(new ClaimCards_MorvicAudit { transactionId = step.Uid, claimOption = 1 });
        Assert.Equal((50, 0), (Balance(Soft), Get<UserCases>().GetCardCountForCase(GenreCase)));
        // Option 0 was valid before, so this fails only because the box has already been claimed.
        Assert.False(Execute(new ClaimCards_MorvicAudit { transactionId = step.Uid, claimOption = 0 }).IsSuccessful);
    }

    [Fact]
    public void A_wild_card_can_only_be_used_for_its_configured_cases()
    {
        CardTemplate wild = new(Root) { id = 3, idLabel = "wild", CaseChoices = [GenreCase] };
        Config.Cards = [GenreCard, CoinCard, wild];
        var box = BoxOf(isChoice: false, (wild, 2));
        Begin();
        var step = Open(box);
        // CoinCase is a configured case, but isn't among the choices of this card. Leaving the
        // case out is refused in the same way.
        Refuses(6002, new ClaimCards_MorvicAudit { transactionId = step.Uid, caseOption = CoinCase });
        Refuses(6002, new ClaimCards_MorvicAudit { transactionId = step.Uid });
        Do(new ClaimCards_MorvicAudit { transactionId = step.Uid, caseOption = GenreCase });
        Assert.Equal(2, Get<UserCases>().GetCardCountForCase(GenreCase));
    }

    /// <summary>Earlier, boxes of cards could never be opened if only one kind of cards was left.</summary>
    [Fact]
    public void A_box_can_be_opened_even_if_only_one_kind_of_card_is_left()
    {
        // Asks for more kinds of cards than exist, and with all songs won only the coin card is
        // left.
        Config.CardPickers[0].numCardTypes = 3;
        Config.CaseSettings.minCardVarietyRequiredToOfferChoices = 4;
        Begin();
        Win(Beatmaps);
        // Despite its name, this is also true for a box that can give only coins.
        Assert.True(Get<GachaBoxSystem>().HasSongToGiveFromGachaBox(CardBox));
        Open(CardBox);
        // Coins never run out, not even when all songs are won.
        Assert.Equal(3, Balance(Soft));
    }
}
