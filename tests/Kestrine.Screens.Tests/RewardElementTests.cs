/*
 * Checks that reward elements, card fans and the details bubble show the right texts, pictures and
 * cards, above all when one element is set up again with another reward. The constructor starts a
 * headless engine and creates one RewardElement from the game's template, which many tests share
 * through `element`. Other tests instantiate a small template of their own, or another screen's,
 * to reach options that the shared one doesn't cover. The class is also the image controller, so
 * requests for pictures end in `streamed`. Whatever takes several frames is awaited with
 * Eventually and Engine.Frame.
 */
using Gallery;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>
/// Elements are reused for one reward after another, as the rows of lists are. They must show nothing of the previous reward.
/// </summary>
public sealed class RewardElementTests : IDisposable, IStreamableImageController
{
    /// <summary>
    /// The addresses in the order in which LoadImage was called, including repeated ones.
    /// </summary>
    readonly List<string> streamed = [];
    readonly PlayerFixture player;
    readonly RewardElement element;

    public RewardElementTests()
    {
        Engine.Start(new HeadlessPlatform(1080, 1920));
        player = new(container =>
        {
            container.Bind<RewardElementTexts>().Lazy();
            // Rebinding must happen while the container is being set up, before the element is
            // created, so that its requests for pictures reach this test.
            container.Rebind<IStreamableImageController>().FromInstance(this);
        });
        var template = Assets.Load<Template>("screens/rewards/reward")!;
        element = player.Get<VantorFactory>()
            .InstantiateFromPrefab<RewardElement>(template.Original, player.Get<GameCanvas>().DialogLayer.Object)!;
    }

    public void Dispose()
    {
        // Some tests change these thresholds in the configuration, so they are emptied again after
        // each test.
        player.Get<GameConfig>().CaseSettings.cardsFanCounts = [];
        Engine.Shutdown();
    }

    bool IStreamableImageController.TestImageDownloaded(StreamableImage image) => false;
    /// <summary>
    /// Only records the address. onLoaded isn't called, so no picture ever arrives in these tests.
    /// </summary>
    void IStreamableImageController.LoadImage(StreamableImage image, Action<Texture?> onLoaded) => streamed.Add(image.url);
    void IStreamableImageController.RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) { }

    [Fact]
    public void Pictures_of_rewards_are_streamed_from_the_address_that_the_server_sent()
    {
        element.Setup(new CallingCardRewardTemplate(player.Root)
        {
            callingCard = new(player.Root) { streamedImage = new() { id = "banner", url = "https://pictures.example/banner" } },
        });
        element.Setup(new ProfileIconRewardTemplate(player.Root)
        {
            profileIcon = new(player.Root) { icon = new() { id = "face", url = "https://pictures.example/face" } },
        });
        element.Setup(new TrackSkinRewardTemplate(player.Root)
        {
            trackSkin = new(player.Root) { laneImage = new() { id = "lane", url = "https://pictures.example/lane" } },
        });
        // The comparison includes order and number: each Setup must request its own picture once,
        // and must not request the previous one again.
        Assert.Equal(
            ["https://pictures.example/banner", "https://pictures.example/face", "https://pictures.example/lane"], streamed);
    }

    /// <summary>The text names the genre of the first card, even if the box also contains cards of other genres.</summary>
    [Fact]
    public void A_box_with_cards_of_several_genres_names_the_first_genre()
    {
        CardTemplate[] cards = [.. Config.GameConfig.Cards.Where(static card => card.songTag != null).Take(2)];
        GachaBoxTemplate box = new(player.Root)
        {
            descLoc = Config.LangConfig.GetTranslationById("gacha-box-card-genre-desc"),
            DropCards = new(player.Root)
            {
                fixedCards = [.. cards.Select(card => new CardAndCountTO(player.Root) { card = card, count = 2 })],
            },
        };
        // The expected name is looked up in the same way for the first card's tag, so the test
        // doesn't depend on the wording of the genre.
        var genre = Lang.Tran(cards[0].songTag!.GetGenreTemplate(Config.GameConfig)!.displayStringLoc!);
        Assert.Contains(genre!, player.Get<RewardElementTexts>().GetLongTranslator(
            new GachaBoxRewardTemplate(player.Root) { GachaBox = box })!.ToString());
    }

    /// <summary>
    /// With thresholds, the fan has one card more than the number of thresholds reached: for 1, 5
    /// and 10, an amount of 7 reaches two and shows 3 cards. Reaching a threshold exactly is
    /// enough, as 5 shows 2 cards with 5 and 10. An amount of 0 shows none. Without thresholds, the
    /// fan shows the amount itself up to 5. Each of the first two rows returns to an earlier
    /// amount, so surplus cards must disappear again.
    /// </summary>
    [Theory]
    [InlineData(new int[0], new[] { 20, 1, 3, 20 }, new[] { 5, 1, 3, 5 })]
    [InlineData(new[] { 1, 5, 10 }, new[] { 0, 3, 7, 25, 3 }, new[] { 0, 2, 3, 4, 2 })]
    [InlineData(new[] { 5, 10 }, new[] { 3, 5, 12 }, new[] { 1, 2, 3 })]
    public void The_card_fan_and_the_text_of_a_reward_change_with_its_number_of_cards(int[] thresholds, int[] counts, int[] expected)
    {
        player.Get<GameConfig>().CaseSettings.cardsFanCounts = thresholds;
        CardRewardTemplate reward = new(player.Root) { card = Config.GameConfig.Cards[^1] };
        List<int> seen = [];
        foreach (var count in counts)
        {
            // The same reward object is changed and passed again, so the element may not skip
            // Setup because it already knows the object.
            reward.amount = count;
            element.Setup(reward);
            seen.Add(element.Object.GetAllInChildren<CardElement>().Length);
            // Amounts of 0 and 1 have no text, which must also clear the text of a larger amount
            // before them.
            Assert.Equal(count > 1 ? $"× {count}" : "", Amount);
        }
        Assert.Equal(expected, seen);
    }

    [Fact]
    public void A_currency_reward_shows_its_new_amount_after_a_change()
    {
        CurrencyRewardTemplate reward = new(player.Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 500 };
        element.Setup(reward);
        Assert.Equal(("500", "Coins"), (Amount, Name));
        // Going down to 1 also checks that the name changes from plural to singular.
        reward.Amount = 1;
        element.Setup(reward);
        Assert.Equal(("1", "Coin"), (Amount, Name));
    }

    /// <summary>The box gives its gems as cards, but a picture of cards would promise songs.</summary>
    [Fact]
    public void A_box_that_contains_only_gems_is_shown_as_gems()
    {
        // The pattern matches only a box whose fixed cards are a single entry with a currency.
        var box = Config.GameConfig.GachaBoxTemplates.First(static box => box.DropCards?.fixedCards is [{ card.currency: not null }]);
        element.Setup(new GachaBoxRewardTemplate(player.Root) { GachaBox = box });
        Eventually.Await(() => element.Object.FindInChildren("Pile")!.Active, Engine.Frame);
        Assert.Empty(element.Object.GetAllInChildren<CardElement>());
        // The amount is the count of the one card entry, not the number of boxes.
        Assert.Equal($"{box.DropCards!.fixedCards[0].count}", Amount);
    }

    [Fact]
    public void A_fan_of_cards_follows_the_curve_of_its_template_and_has_a_maximum_width()
    {
        var hand = player.Get<VantorFactory>().InstantiateFromPrefab<CardsFanElement>(Template.Parse("hand", """
            <Template id="hand" extends="screens/boxes/cards_fan">
              <Set on="." CardsFanElement.maxCards="0" CardsFanElement.CardYOffsetCurve="0,0 1,100"/>
            </Template>
            """).Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        hand.Setup(Config.GameConfig.Cards[^1], 3);
        // The curve rises from 0 to 100. Three cards divide it into four equal parts and lie at
        // 1/4, 2/4 and 3/4, so none lies at either end.
        float[] expected = [25, 50, 75];
        for (var i = 0; i < expected.Length; i++) Assert.Equal(expected[i], hand.Cards[i].Rect.AnchoredPosition.Y, 0.5f);

        // Angles may wrap around at 360 degrees. The remainder brings their difference to between
        // -180 and 180: 10 - 350 = -340 becomes 20.
        float Width() => MathF.IEEERemainder(hand.Cards[0].Object.LocalAngles.Z - hand.Cards[^1].Object.LocalAngles.Z, 360);
        hand.Spread(Config.GameConfig.Cards[^1], 5);
        var widest = Width();
        // Five cards already take up the maximum width, so thirty must lie closer together within
        // the same angle.
        hand.Spread(Config.GameConfig.Cards[^1], 30);
        Assert.Equal(widest, Width(), 0.1f);
    }

    [Theory]
    [InlineData(false, ""), InlineData(true, "New emote")]
    public void A_template_can_have_its_own_texts_and_a_state_for_each_kind_of_reward(bool isVerbose, string single)
    {
        // The template gives each text its own translation and has one toggle state for each of
        // the two kinds of reward. Only verboseLabels differs between the cases: it decides
        // whether a single emote gets a label or an empty text.
        var own = player.Get<VantorFactory>().InstantiateFromPrefab<RewardElement>(Template.Parse("own", $"""
            <Template id="own">
              <RewardElement amountText="#Amount" countTexts="#Badge" state="#." verboseLabels="{(isVerbose ? "true" : "false")}"
                emoteLoc="new-emote" emoteCountLoc="reward-gained" currencyAmountLoc="reward-gained" currencyCountLoc="reward-gained"/>
              <FlowMultiToggle><state name="reward_emoji"/><state name="reward_currency"/></FlowMultiToggle>
              <Object name="Amount"><TamberText/></Object><Object name="Badge"><TamberText/></Object>
            </Template>
            """).Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        own.Setup(new EmojiRewardTemplate(player.Root) { emoji = Config.GameConfig.Emojis[0] });
        // Seen reads the state with Single, so the test also fails if no state or more than one is
        // on.
        Assert.Equal((single, "", "reward_emoji"), Seen());

        // The same element now gets a reward of another kind, so both texts and the state of the
        // emote must be replaced.
        own.Setup(new CurrencyRewardTemplate(player.Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 1 });
        Assert.Equal(("+1", "+1", "reward_currency"), Seen());

        (string, string, string) Seen() => (TextOf("Amount"), TextOf("Badge"),
            own.Object.Get<FlowMultiToggle>()!.States.Single(static entry => entry.IsOn).Name);
        string TextOf(string part) => own.Object.Find(part)!.Get<TamberText>()!.Text;
    }

    [Fact]
    public void A_currency_icon_is_not_tinted_in_the_colour_of_the_card_that_was_shown_before()
    {
        var cards = Config.GameConfig.Cards;
        // All song cards are drawn first and the currency card last. Each fan has one card, so the
        // tint of the last song card would still be visible if it weren't reset.
        foreach (var card in cards.Where(static card => card.currency == null).Append(cards.First(static card => card.currency != null)))
            element.Object.GetInChildren<CardsFanElement>()!.Spread(card, 1);
        Assert.Equal(Color.White, element.Object.GetInChildren<CardElement>()!.Object.Find("Icon")!.Get<Image>()!.Color);
    }

    [Fact]
    public void A_card_option_shows_all_its_cards_regardless_of_the_configured_fan_sizes()
    {
        // An amount of 4 reaches neither threshold, so a RewardElement would show a single card
        // here. The option must show all 4.
        player.Get<GameConfig>().CaseSettings.cardsFanCounts = [5, 10];
        var option = player.Get<VantorFactory>().InstantiateFromPrefab<CardCaseSelectionVisualsElement>(
            Assets.Load<Template>("screens/boxes/card_option")!.Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        option.Setup(Config.GameConfig.Cards[^1], 4, onSelected: null);
        Assert.Equal(4, option.Cards.Count);
    }

    [Theory]
    [InlineData(true, "Songs to win: ")]
    [InlineData(false, "Next song: venue ")]
    public void A_card_option_says_whether_its_cards_can_still_win_songs(bool hasSongs, string told)
    {
        var cases = player.Get<CasesSystem>();
        // The comparison with 0 is evaluated before the one with hasSongs, so this finds a box
        // with songs left in one case and a box without any in the other. First throws if the
        // configuration has no such box.
        var card = Config.GameConfig.CaseSettings.allCardBoxes.First(box => box.card?.songTag != null
            && cases.GetAllUnlockData(box)!.AvailableSongsWithAllocatedRemoved.Count > 0 == hasSongs).card!;
        var option = player.Get<VantorFactory>().InstantiateFromPrefab<CardCaseSelectionVisualsElement>(
            Assets.Load<Template>("screens/boxes/card_option")!.Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        option.Setup(card, 3, static () => { });
        Assert.Single(option.GetAllInChildren<TamberText>(), text => text.Text.StartsWith(told));
    }

    [Fact]
    public void A_reward_template_needs_no_picture_to_show_currencies_and_banners()
    {
        // Only the cost and the banner are connected. Setup must therefore cope with a missing
        // picture, missing texts and a missing card fan.
        var own = player.Get<VantorFactory>().InstantiateFromPrefab<RewardElement>(Template.Parse("own", """
            <Template id="own">
              <RewardElement costElement="#Cost" callingCardElement="#Banner"/>
              <Object name="Cost"><CostElement currencyText="#."/><TamberText/></Object>
              <Object name="Banner" at="fill"><CallingCardElement visualsParent="#."/></Object>
            </Template>
            """).Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        var (cost, banner) = (own.Object.Find("Cost")!, own.Object.Find("Banner")!);
        own.Setup(new CurrencyRewardTemplate(player.Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 500 });
        Assert.Equal((true, false, "500"), (cost.Active, banner.Active, cost.Get<TamberText>()!.Text));

        // The calling card has no picture either. The banner must appear all the same, and the
        // cost of the previous reward must be hidden.
        own.Setup(new CallingCardRewardTemplate(player.Root) { callingCard = new(player.Root) });
        Assert.Equal((false, true), (cost.Active, banner.Active));
    }

    [Fact]
    public void A_card_without_colours_does_not_keep_the_colours_of_the_previous_card()
    {
        // Sets up the shared element and returns the colour of the card's face, so two calls in a
        // row show what the second card keeps of the first.
        Color Draw(CardTemplate card)
        {
            element.Setup(new CardRewardTemplate(player.Root) { card = card, amount = 1 });
            return element.Object.GetInChildren<CardElement>()!.Object.Find("Face")!.Get<Image>()!.Color;
        }
        var (coloured, plain) = (Config.GameConfig.Cards[^1], Config.GameConfig.Cards[^2]);
        // The card belongs to the configuration, so its own colour is put back in the finally
        // block even if the assertion fails.
        var own = plain.cardColor;
        plain.cardColor = "";
        // Arguments are evaluated from left to right, so the coloured card is drawn first. In the
        // other order, a colour that was kept would go unnoticed.
        try { Assert.NotEqual(Draw(coloured), Draw(plain)); }
        finally { plain.cardColor = own; }
    }

    [Fact]
    public void The_cover_of_a_song_reward_is_shown_in_dynamicImage_if_the_song_element_has_no_picture()
    {
        // The song element has only a text for the name, which leaves dynamicImage as the only
        // place for the cover.
        var own = player.Get<VantorFactory>().InstantiateFromPrefab<RewardElement>(Template.Parse("own", """
            <Template id="own">
              <RewardElement songInfoElement="#Name" dynamicImage="#Picture"/>
              <Object name="Name"><SongInfoElement SongName="#."/><TamberText/></Object>
              <Object name="Picture"><DynamicContextImage image="#."/><Image/></Object>
            </Template>
            """).Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        own.Setup(new BeatmapRewardTemplate(player.Root) { Beatmap = player.Get<Rules.Songs.UserBeatmaps>().Songs[0].template });
        // The sprite isn't expected right after Setup, so frames run until it is there.
        Eventually.Await(() => own.Object.Find("Picture")!.Get<Image>()!.Sprite != null, Engine.Frame);
    }

    [Fact]
    public void Gem_cards_have_the_same_explanation_as_gems_but_song_cards_have_another()
    {
        var texts = player.Get<RewardElementTexts>();
        CurrencyRewardTemplate gems = new(player.Root) { Currency = Config.GameConfig.CommonCurrencies.HardCurrency };
        // Compares with the currency of the reward above, so both templates are certain to stand
        // for the same gems.
        CardRewardTemplate gemCards = new(player.Root) { card = Config.GameConfig.Cards.First(card => card.currency == gems.Currency) };
        CardRewardTemplate songCards = new(player.Root) { card = Config.GameConfig.Cards[^1] };
        Assert.Equal(texts.GetLongTranslator(gems)!.ToString(), texts.GetLongTranslator(gemCards)!.ToString());
        Assert.NotEqual(texts.GetLongTranslator(songCards)!.ToString(), texts.GetLongTranslator(gemCards)!.ToString());
    }

    /// <summary>A closed bubble must not block what lies below it.</summary>
    [Fact]
    public void A_closed_bubble_ignores_touches_and_can_be_opened_again()
    {
        var bubble = player.Get<VantorFactory>().InstantiateFromPrefab<RewardDetailsPopup>(
            Assets.Load<Template>("screens/rewards/details_popup")!.Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        // The first Hide below thus meets a bubble that was never open. It must do nothing and
        // leave the object inactive.
        bubble.Object.Active = false;
        // The second round starts with a bubble that a tap has closed, and must go just like the
        // first.
        for (var i = 0; i < 2; i++)
        {
            bubble.Hide();
            Assert.False(bubble.Object.Active);
            bubble.Setup(new EmojiRewardTemplate(player.Root), element.Rect);
            bubble.Hide();
            // Opens the bubble again straight after Hide. The closing that has just begun must not
            // win, so the bubble still has to reach full opacity.
            bubble.Setup(new EmojiRewardTemplate(player.Root), element.Rect);
            Eventually.Await(() => bubble.Object.Find("Bubble")!.Get<CanvasGroup>()!.Alpha == 1, Engine.Frame);
            bubble.Object.Get<UIButton>()!.OnTapped();
            Eventually.Await(() => !bubble.Object.Active, Engine.Frame);
        }
    }

    /// <summary>The player's next tap may already press a control that the bubble has covered.</summary>
    [Fact]
    public void A_touch_beside_a_bubble_closes_it_and_unblocks_the_controls_below_at_once()
    {
        var bubble = player.Get<VantorFactory>().InstantiateFromPrefab<RewardDetailsPopup>(
            Assets.Load<Template>("screens/rewards/details_popup")!.Original, player.Get<GameCanvas>().DialogLayer.Object)!;
        bubble.Setup(new EmojiRewardTemplate(player.Root), element.Rect);
        Eventually.Await(() => bubble.Object.Find("Bubble")!.Get<CanvasGroup>()!.Alpha == 1, Engine.Frame);
        var middle = bubble.Rect.ScreenArea.Center;
        // Makes sure that the open bubble is hit at its middle. Otherwise the opposite check after
        // the touch would prove nothing.
        Assert.True(IsHit());
        // The touch begins 60 units outside the bubble's area, so it isn't a tap on the bubble
        // itself.
        Input.Inject(1, TouchPhase.Began, bubble.Rect.ScreenArea.Min - new Vector2(0, 60));
        // On a busy machine, a single frame could last as long as the bubble takes to fade.
        Time.Step = 1 / 60.0;
        Engine.Frame();
        Time.Step = null;
        // The bubble is still active because it is fading, so the next check shows that touches
        // pass through before it is gone.
        Assert.True(bubble.Object.Active);
        Assert.False(IsHit());
        Eventually.Await(() => !bubble.Object.Active, Engine.Frame);

        // The hit may be a child of the bubble. If nothing is hit at all, the result is false.
        bool IsHit() => EventDispatcher.Current!.FindHit(middle) is { } hit && hit.IsChildOf(bubble.Object);
    }

    /// <summary>
    /// Looks the text up at each access, and Single throws unless exactly one text below the
    /// element has this name.
    /// </summary>
    string Amount => element.Object.GetAllInChildren<TamberText>().Single(static text => text.Name == "Amount").Text;
    string Name => element.Object.GetAllInChildren<TamberText>().Single(static text => text.Name == "Name").Text;
}
