/*
 * Builds the configuration, song list and player location that the box tests share, and offers
 * short helpers to play with them. The constructor fills Config, Songs and Profile from RulesTest,
 * and xUnit runs it again for every test case, so a test may change the templates freely. Tests
 * usually adjust the configuration first, then call Begin to start a session, and then use Win and
 * Earn to change what the player owns. Balance, Owns and SlotState read the outcome straight from
 * the profile.
 */
namespace Kestrine.Rules.Tests.Boxes;

/// <summary>
/// A small game around the boxes: a few songs, two venues, three slots that hold 100 coins each, boxes with one song and boxes of cards.
/// Time stands still, so a countdown is skipped by moving <see cref="RulesTest.Now"/>.
/// </summary>
public abstract class BoxesTest : RulesTest
{
    /// <summary>
    /// Equals the single entry of startCountdownAmountList below, so Earn(3 * SlotAmount) fills all
    /// three slots, while 299 coins leave the last one a coin short.
    /// </summary>
    protected const int SlotAmount = 100;

    protected readonly CurrencyDefinition Soft, Hard, Stars;
    protected readonly CampaignGachaBoxSlotTemplate[] Slots;
    protected readonly BeatmapTemplate[] Beatmaps;
    /// <summary>A box whose song is drawn when the player gets the box.</summary>
    protected readonly GachaBoxTemplate SongBox;
    /// <summary>A box whose song is drawn when it is opened.</summary>
    protected readonly GachaBoxTemplate LateBox;
    protected readonly GachaBoxTemplate WishlistBox, CardBox;
    protected readonly VenueTemplate FirstVenue, SecondVenue;
    /// <summary>A card for a genre. Its case gives a song.</summary>
    protected readonly CardTemplate GenreCard;
    protected readonly CardTemplate CoinCard;
    protected readonly CaseTemplate GenreCase, CoinCase;

    /// <summary>
    /// Ids start at 1 but the array at 0, so Beatmaps[i] has id i + 1. Tests use both, and mixing
    /// them up selects the neighbouring song.
    /// </summary>
    protected BoxesTest(int songCount = 8)
    {
        Soft = new(Root) { id = 1, idLabel = "soft" };
        Hard = new(Root) { id = 2, idLabel = "hard" };
        Stars = new(Root) { id = 3, idLabel = "stars" };
        Config.Currencies = [Soft, Hard, Stars];
        Config.CommonCurrencies.SoftCurrency = Soft;
        Config.CommonCurrencies.HardCurrency = Hard;
        Config.CommonCurrencies.StarsCurrency = Stars;

        SongTag pop = new(Root) { id = 1, idLabel = "pop" };
        Songs.SongTags = [pop];
        Songs.Songs = [.. Enumerable.Range(1, songCount).Select(id => new SongTemplate(Root)
        {
            id = (uint)id, idLabel = $"song{id}", LegalState = LegalState.Approved, GenreTags = [pop],
        })];
        // Each beatmap shares its id and label with its song, and all of them start in the
        // campaign.
        Songs.Beatmaps = Beatmaps = [.. Songs.Songs.Select(song => new BeatmapTemplate(Root)
        {
            id = song.id, idLabel = song.idLabel, Song = song, availability = BeatmapAvailability.InCampaign,
        })];

        // The first venue alone has room for every song, so nothing is locked by default. Tests
        // that need songs of a later venue lower this number: with 5, the last three of eight
        // songs belong to the second venue.
        FirstVenue = new(Root) { id = 1, idLabel = "first", numCampaignSongs = songCount };
        SecondVenue = new(Root) { id = 2, idLabel = "second", numCampaignSongs = songCount };
        Config.Venues = [FirstVenue, SecondVenue];

        SongBox = CreateBox(1, "song", new() { AvailableSongs = true, BeatmapCount = -1 }, GachaBoxPopulationSettingType.WhenCreated);
        LateBox = CreateBox(2, "late", new() { AvailableSongs = true, BeatmapCount = -1 }, GachaBoxPopulationSettingType.WhenOpened);
        WishlistBox = CreateBox(3, "wishlist", new() { LikedSongs = true, BeatmapCount = -1 }, GachaBoxPopulationSettingType.WhenOpened);
        CardBox = new(Root)
        {
            id = 4, idLabel = "cards", PopulationSetting = GachaBoxPopulationSettingType.WhenOpened,
            CampaignBoxCountdownDuration = TimeSpan.FromMinutes(10),
            Cadence = [new(Root)], DropCards = new(Root),
        };
        Config.GachaBoxTemplates = [SongBox, LateBox, WishlistBox, CardBox];
        // Only these two boxes are in the priority list. Tests that must not get a box of cards
        // shorten it to SongBox.
        Config.GachaBoxSettings.GachaBoxPriority = [SongBox, CardBox];
        Config.GachaBoxSettings.OpenedGachaBoxHistorySize = 20;

        GenreCard = new(Root) { id = 1, idLabel = "pop card", songTag = pop };
        CoinCard = new(Root) { id = 2, idLabel = "coins", currency = Soft };
        Config.Cards = [GenreCard, CoinCard];
        // Each opened case uses up its cards and moves on to the next count: 21 cards open two
        // cases (5 + 10) and leave 6 of the 20 needed next.
        GenreCase = new(Root)
        {
            id = 1, idLabel = "pop case", card = GenreCard, gachaBoxToGenerate = SongBox, countRequiredToOpenCase = [5, 10, 20],
            pickWeight = 10,
        };
        CoinCase = new(Root) { id = 2, idLabel = "coin case", card = CoinCard, countRequiredToOpenCase = [1], pickWeight = 1 };
        Config.CardBoxes = Config.CaseSettings.allCardBoxes = [GenreCase, CoinCase];
        // Equal minimum and maximum make a box of cards hold exactly three cards, so tests can
        // expect an exact number of coins.
        CardPickerTemplate picker = new(Root) { id = 1, idLabel = "picker", cardsMin = 3, cardsMax = 3, numCardTypes = 1, pickWeight = 1 };
        Config.CardPickers = Config.CaseSettings.cardPickers = [picker];
        // Seven gems stand in for one song that can't be given, so tests divide the gem balance by
        // 7 to count replacements.
        Config.CaseSettings.songRewardReplacements = [new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 7 }];

        Slots = [.. Enumerable.Range(1, 3).Select(id => new CampaignGachaBoxSlotTemplate(Root) { id = (uint)id, idLabel = $"slot{id}" })];
        Config.CampaignGachaBoxSlots = Config.CampaignGachaBoxesSettings.slots = Slots;
        Config.CampaignGachaBoxesSettings.startCountdownAmountList = [new(Root) { value = SlotAmount }];
        Config.CampaignGachaBoxesSettings.boxOpeningSkipCurrency = Hard;
        Config.CampaignGachaBoxesSettings.boxOpeningSkipCosts = [new(Root) { multiplier = 0.01f }];
        Config.CampaignGachaBoxesSettings.skipThresholdTimespan = TimeSpan.FromSeconds(10);

        Profile.location = new(Root)
        {
            activeLocalisedCampaignData = new(Root)
            {
                baseLocation = "gb", activeLocation = "everywhere", localisedCampaign = Config.LocalisedCampaigns[0],
            },
        };
        // A milestone at zero stars puts the player in the first venue from the start.
        SetMilestones((0, new VenueRewardTemplate(Root) { Venue = FirstVenue }));
    }

    /// <summary>
    /// Is null until the profile has slots, so use it only after Begin.
    /// </summary>
    protected CampaignGachaBoxSlotsTO SlotState => Profile.campaignGachaBoxSlots!;

    /// <summary>
    /// Replaces the whole list, so a call must name the first venue again to keep it. Ids follow
    /// the position, starting at 1.
    /// </summary>
    protected void SetMilestones(params (int Stars, BaseRewardTemplate Reward)[] milestones) => Config.StarMilestones =
        [.. milestones.Select((milestone, i) => new StarMilestoneTemplate(
            Root) { id = (uint)i + 1, idLabel = $"milestone{i + 1}", starsRequired = milestone.Stars, reward = milestone.Reward })];

    protected void Begin()
    {
        // Two sessions can't have the same start time.
        Now += TimeSpan.FromMilliseconds(1);
        var result = StartSession();
        Assert.True(result.IsSuccessful, result.ErrorMessage);
    }

    /// <summary>
    /// A currency without an entry in the profile counts as zero.
    /// </summary>
    protected int Balance(CurrencyDefinition currency) => Profile.currencies.Find(entry => entry.currency_id == currency.id)?.amount ?? 0;

    protected bool Owns(BeatmapTemplate beatmap) => Profile.beatmaps?.beatmaps.Exists(song => song.template_id == beatmap.id) == true;

    /// <summary>
    /// The sequence is enumerated while songs are being unlocked, so turn a query over the player's
    /// own songs into a list before passing it.
    /// </summary>
    protected void Win(IEnumerable<BeatmapTemplate> beatmaps)
    {
        foreach (var beatmap in beatmaps) Get<UnlockSongProcess>().Cmd_UnlockSong(beatmap, BeatmapRewardSource.Cheat, null, null);
    }

    /// <summary>
    /// Coins only count once the transaction is completed here. Tests also use this to fill the box
    /// slots.
    /// </summary>
    protected Transaction Earn(int soft)
    {
        var rewards = Get<IRewardSystem>();
        var transaction = rewards.CreateTransaction(RewardSource.SongEnd);
        rewards.AddRewardFromTemplate(new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = soft }, transaction, null);
        transaction.Complete();
        return transaction;
    }

    /// <summary>
    /// One song per box and a countdown of five minutes. CardBox takes ten, so a test that skips
    /// ten minutes gets past either.
    /// </summary>
    GachaBoxTemplate CreateBox(
        uint id, string label, BeatmapPickerSelectionGroupTemplate group, GachaBoxPopulationSettingType population) => new(Root)
    {
        id = id, idLabel = label, PopulationSetting = population, CampaignBoxCountdownDuration = TimeSpan.FromMinutes(5),
        Cadence = [new(Root)], BeatmapPicker = new(Root) { PullCount = 1, SelectionGroups = [group] },
    };
}
