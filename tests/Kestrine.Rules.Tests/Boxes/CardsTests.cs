namespace Kestrine.Rules.Tests.Boxes;

public class CardsTests : BoxesTest
{
    GachaBoxTransactionStep Open(GachaBoxTemplate box)
    {
        var rewards = Get<IRewardSystem>();
        var transaction = rewards.CreateTransaction(RewardSource.ShopItemList);
        rewards.AddRewardFromTemplate(new GachaBoxRewardTemplate(Root) { GachaBox = box }, transaction, null);
        transaction.Complete();
        return transaction.FindStepsForType<GachaBoxTransactionStep>(YesNoAny.Any).First();
    }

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
    // Without songs to win, a full case pays something else.
    [InlineData(0, 0, 14)]
    public void Enough_cards_open_a_case(int songsLeft, int songsWon, int hardWon)
    {
        Begin();
        var beatmaps = Get<UserBeatmaps>();
        Win(Beatmaps.Skip(songsLeft));
        var owned = beatmaps.Songs.Count;
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.ShopItemList);
        CardsClaimedTransactionStep step = new(new(Root), 0);
        transaction.AddStep(step);
        var cases = Get<UserCases>();
        cases.Cmd_ClaimCard(new(Root) { card = GenreCard, count = 4 }, step);
        cases.Cmd_ClaimCard(new(Root) { card = GenreCard, count = 17 }, step);
        Assert.Equal((6, 20), (cases.GetCardCountForCase(GenreCase), cases.GetCardCountRequiredToOpenCase(GenreCase)));
        Assert.Equal((songsWon, hardWon), (beatmaps.Songs.Count - owned, Balance(Hard)));
        transaction.Complete();
        // The numbers that the player saw last are those before the first of these claims.
        Assert.Equal((0, 5), (cases.GetLastSeenCardCountForCase(GenreCase), cases.GetLastSeenCardCountRequiredToOpenCase(GenreCase)));
    }

    [Fact]
    public void Cards_that_buy_nothing_are_kept()
    {
        Config.CaseSettings.songRewardReplacements = [];
        Begin();
        Win(Beatmaps);
        CardsClaimedTransactionStep step = new(new(Root), 0);
        Get<IRewardSystem>().CreateTransaction(RewardSource.ShopItemList).AddStep(step);
        Get<UserCases>().Cmd_ClaimCard(new(Root) { card = GenreCard, count = 17 }, step);
        Assert.Equal(
            (17, 5), (Get<UserCases>().GetCardCountForCase(GenreCase), Get<UserCases>().GetCardCountRequiredToOpenCase(GenreCase)));
    }

    /// <summary>Three cards are missing, one song is left, and the next case needs 12.</summary>
    [Theory]
    [InlineData(1, 5, 5)]
    [InlineData(1, 20, 14)]
    [InlineData(0, 20, 2)]
    public void Nobody_gets_cards_for_songs_that_are_not_there(int songsLeft, int offered, int given)
    {
        GenreCase.countRequiredToOpenCase = [10, 12, 14];
        Begin();
        Win(Beatmaps.Skip(songsLeft));
        Profile.cases!.cards = [new(Root) { caseTemplate = GenreCase, count = 7 }];
        Assert.Equal(offered == given, Get<CardGachaBoxSystem>().CanGiveAllCards(GenreCard, offered));
        Assert.True(Get<CardGachaBoxSystem>().CanGiveAllCards(GenreCard, given));
        Assert.False(Get<CardGachaBoxSystem>().CanGiveAllCards(GenreCard, given + 1) && offered > given);
    }

    [Fact]
    public void A_card_can_be_chosen_only_once_and_only_among_those_offered()
    {
        var box = BoxOf(isChoice: true, (GenreCard, 3), (CoinCard, 50));
        Begin();
        var step = Open(box);
        Assert.Equal((0, 0), (Balance(Soft), Get<UserCases>().GetCardCountForCase(GenreCase)));
        Reload();
        Refuses(1000, new ClaimCards_MorvicAudit { transactionId = step.Uid + 100 });
        Refuses(6003, new ClaimCards_MorvicAudit { transactionId = step.Uid, claimOption = 2 });
        Do(new ClaimCards_MorvicAudit { transactionId = step.Uid, claimOption = 1 });
        Assert.Equal((50, 0), (Balance(Soft), Get<UserCases>().GetCardCountForCase(GenreCase)));
        Assert.False(Execute(new ClaimCards_MorvicAudit { transactionId = step.Uid, claimOption = 0 }).IsSuccessful);
    }

    [Fact]
    public void A_wild_card_becomes_what_its_cases_allow()
    {
        CardTemplate wild = new(Root) { id = 3, idLabel = "wild", CaseChoices = [GenreCase] };
        Config.Cards = [GenreCard, CoinCard, wild];
        var box = BoxOf(isChoice: false, (wild, 2));
        Begin();
        var step = Open(box);
        Refuses(6002, new ClaimCards_MorvicAudit { transactionId = step.Uid, caseOption = CoinCase });
        Refuses(6002, new ClaimCards_MorvicAudit { transactionId = step.Uid });
        Do(new ClaimCards_MorvicAudit { transactionId = step.Uid, caseOption = GenreCase });
        Assert.Equal(2, Get<UserCases>().GetCardCountForCase(GenreCase));
    }

    /// <summary>Earlier, no card picker fitted so few kinds of cards, and the box could never be opened.</summary>
    [Fact]
    public void With_one_kind_of_cards_left_a_box_still_opens()
    {
        Config.CardPickers[0].numCardTypes = 3;
        Config.CaseSettings.minCardVarietyRequiredToOfferChoices = 4;
        Begin();
        Win(Beatmaps);
        Assert.True(Get<GachaBoxSystem>().HasSongToGiveFromGachaBox(CardBox));
        Open(CardBox);
        // Coins never run out, not even when all songs are won.
        Assert.Equal(3, Balance(Soft));
    }
}
