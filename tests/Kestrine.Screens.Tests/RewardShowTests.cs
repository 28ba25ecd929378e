/*
 * Shows rewards with just the services and screens they need, on a player fixture instead of a
 * fully started game. Each test completes transactions and then calls ShowAll, which asks
 * UnseenRewards for one showing at a time, runs it as a coroutine and presses the open dialogs in
 * each frame until nothing is left. The tests then look at how many transactions were shown, which
 * steps are still unseen and what the dialogs displayed.
 */
using Gallery;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>Every reward that the game can give is shown to the player, and then no longer counts as unseen.</summary>
public sealed class RewardShowTests : IDisposable
{
    readonly PlayerFixture player;

    public RewardShowTests()
    {
        Engine.Start(new HeadlessPlatform(1080, 1920));
        Time.Step = 1 / 60.0;
        // If the code that shows rewards comes to need another service that the fixture lacks, it
        // has to be bound here.
        player = new(container =>
        {
            container.Bind<GachaBoxOpener>().Lazy();
            container.Bind<CampaignGachaBoxOpener>().And<IBoxOpener>().Lazy();
            container.Bind<KestrinePooling>();
            container.Bind<FlyingCurrencies>();
            container.Bind<CurrencyCollector>().Lazy();
            container.Bind<GenericRewardProcess>().Lazy();
            container.Bind<RewardElementTexts>().Lazy();
            container.Bind<UnseenRewards>().Lazy();
            container.Bind<Signal<ContextEnabledEvent>>();
        });
        // These screens are created on demand and stay until their context is destroyed. GetScreen
        // therefore returns null for one that was never opened, on which the test of skipped
        // rewards relies.
        var screens = player.Get<ScreenManager>();
        Declare<OpenCaseFlow>("screens/boxes/open_case_flow");
        Declare<GenericRewardScreen>("screens/rewards/generic_reward_screen");
        Declare<RemovalDialog>("screens/rewards/removal_dialog");

        void Declare<T>(string template) where T : UIDialog => screens.AddScreen(new(player.Get<VantorFactory>(), typeof(T),
            new() { id = template, name = template }, ScreenLayer.Dialog, 0, ScreenCreationType.CreateOnDemand,
            ScreenPersistenceType.DestroyWhenContextDestroyed));
    }

    /// <summary>
    /// The engine is static, so each test has to stop it before the next one starts it again.
    /// </summary>
    public void Dispose() => Engine.Shutdown();

    [Fact]
    public void Every_kind_of_reward_is_shown_once()
    {
        var root = player.Root;
        var config = Config.GameConfig;
        // The list grows with the configuration: it has an entry for each box, card, icon and
        // track skin.
        BaseRewardTemplate[] rewards =
        [
            new CurrencyRewardTemplate(root) { Currency = config.CommonCurrencies.HardCurrency, Amount = 20 },
            .. config.GachaBoxTemplates.Select(box => new GachaBoxRewardTemplate(root) { GachaBox = box }),
            .. config.Cards.Select(card => new CardRewardTemplate(root) { card = card, amount = 3 }),
            .. Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons.Select(
                icon => new ProfileIconRewardTemplate(root) { profileIcon = icon }),
            .. Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins.Select(skin => new TrackSkinRewardTemplate(root) { trackSkin = skin }),
            new HardGatePassRewardTemplate(root) { duration = TimeSpan.FromHours(1) },
        ];
        foreach (var reward in rewards)
        {
            var system = player.Get<IRewardSystem>();
            var transaction = system.AddRewardFromTemplate(reward, system.CreateTransaction(RewardSource.ClaimableReward), null);
            // A reward that led to no step is left out, as there would be nothing to show for it.
            if (transaction.HasTransactionSteps()) transaction.Complete();
        }
        // Counted beforehand, because showing takes transactions off this list.
        var waiting = player.Get<UserTransactions>().UnSeenTransactions.Count;
        Assert.True(waiting > 30, $"Only {waiting} rewards were given.");
        Assert.True(ShowAll() >= waiting);
        // Only wishlist boxes are left: they can't open without songs on the wishlist.
        Assert.All(
            player.Get<UserTransactions>().GetAllUnseenSteps(), static step => Assert.IsType<LikeSongsToOpenWishlistTransactionStep>(step));
    }

    [Fact]
    public void Rewards_that_no_longer_exist_are_skipped()
    {
        var transaction = player.Get<IRewardSystem>().CreateTransaction(RewardSource.ClaimableReward);
        // Neither step leads to anything that can be shown: the box is empty, and no calling card
        // is expected to have this number.
        transaction.AddStep(new GachaBoxTransactionStep(new GachaBoxTO(player.Root)));
        transaction.AddStep(new CallingCardUnlockedTransactionStep(player.Root, 999_999));
        transaction.Complete();
        // ShowAll counts transactions, not steps, so two skipped steps in one transaction make 1.
        Assert.Equal(1, ShowAll());
        Assert.Null(player.Get<UIContainer>().GetScreen<OpenCaseFlow>());
        Assert.Null(player.Get<UIContainer>().GetScreen<GenericRewardScreen>());
        Assert.Empty(player.Get<UserTransactions>().GetAllUnseenSteps());
    }

    /// <summary>A pack's contents are given when it is bought. Cards to choose from are given only after the player has chosen.</summary>
    [Fact]
    public void The_card_counter_of_a_case_never_decreases_after_a_choice_from_a_pack()
    {
        var config = Config.GameConfig;
        // The case must ask for 6 cards and then for 10, and the genre must have room for the 3 +
        // 5 = 8 cards given below.
        var genre = config.CardBoxes.First(entry => entry.countRequiredToOpenCase is [6, 10, ..]
            && player.Get<CardGachaBoxSystem>().CanGiveAllCards(entry.card, 8)).card!;
        var gems = config.Cards.First(static card => card.idLabel == "gems");
        var cards = config.GachaBoxTemplates.First(static box => box.idLabel == "cards");
        // This template is shared configuration. AddBox changes it for each box, and it is put
        // back once both are added.
        var usual = cards.DropCards;
        var system = player.Get<IRewardSystem>();
        var pack = system.CreateTransaction(RewardSource.LiveOpsBundle);
        try
        {
            // The first box offers a real choice, while the second has a single option.
            AddBox((genre, 3), (gems, 5));
            AddBox((genre, 5));
        }
        finally { cards.DropCards = usual; }
        // The template has its usual cards again by now, but the pack keeps the options that were
        // set when the boxes were added.
        pack.Complete();

        List<string> counts = [];
        ShowAll(() =>
        {
            // Notes the counter when its text differs from the last one noted. A step backwards
            // would add an entry and break the comparison below.
            foreach (var element in player.Get<GameCanvas>().DialogLayer.Object.GetAllInChildren<CaseOpeningSequenceCaseElement>())
                if (element.CaseTemplate?.card == genre && element.AnimateIn
                    && element.Object.GetAllInChildren<TamberText>().FirstOrDefault(static text => text.Name == "Counter") is { } counter
                    && counts.LastOrDefault() != counter.Text) counts.Add(counter.Text);
        });
        // After 3 cards and then 3 of the next 5, the case is full. The count goes on at 0 / 10
        // and ends with the remaining 2.
        Assert.Equal(["0 / 6", "1 / 6", "2 / 6", "3 / 6", "4 / 6", "5 / 6", "0 / 10", "1 / 10", "2 / 10"], counts);

        void AddBox(params (CardTemplate Card, int Count)[] options)
        {
            cards.DropCards = new(player.Root)
            {
                fixedCardsIsChoice = true, fixedOptions = config.CardPickers,
                fixedCards = [.. options.Select(option => new CardAndCountTO(player.Root) { card = option.Card, count = option.Count })],
            };
            system.AddRewardFromTemplate(new GachaBoxRewardTemplate(player.Root) { GachaBox = cards }, pack, null);
        }
    }

    /// <summary>Track skins need no text, since the player can preview them.</summary>
    [Fact]
    public void Cosmetic_rewards_except_track_skins_have_an_explanation()
    {
        var texts = player.Get<RewardElementTexts>();
        // The templates are left empty, so the text has to follow from the kind of reward alone.
        BaseRewardTemplate[] worn =
        [
            new CallingCardRewardTemplate(player.Root), new EmojiRewardTemplate(player.Root), new ProfileIconRewardTemplate(player.Root),
            new CosmeticGachaBoxRewardTemplate(player.Root),
        ];
        Assert.All(worn, reward => Assert.NotNull(texts.GetLongTranslator(reward)));
        Assert.Null(texts.GetLongTranslator(new TrackSkinRewardTemplate(player.Root)));
    }

    /// <returns>The number of transactions that were shown.</returns>
    int ShowAll(Action? look = null)
    {
        var rewards = player.Get<UnseenRewards>();
        var isShowing = false;
        var shown = 0;
        Eventually.Await(() =>
        {
            // Pressed in each frame, also while a reward is being shown, because its routine may
            // wait for the player.
            PressWhateverThereIs();
            look?.Invoke();
            if (isShowing) return false;
            // Null means that nothing is left to show, which ends the wait.
            if (rewards.TryShow() is not { } show) return true;
            (isShowing, shown) = (true, shown + 1);
            // The flag is set before this call, because a routine that ends at once clears it
            // during the call. Set afterwards, it would stay true and the wait would not end.
            player.Get<ICoroutineRunner>().StartCoroutine(Run(show));
            return false;
        }, Engine.Frame);
        return shown;

        System.Collections.IEnumerator Run(System.Collections.IEnumerator show)
        {
            // Goes on when the whole showing has finished, so two rewards are never shown at the
            // same time.
            yield return show;
            isShowing = false;
        }
    }

    void PressWhateverThereIs()
    {
        foreach (var dialog in player.Get<GameCanvas>().DialogLayer.Object.GetAllInChildren<UIDialog>())
        {
            // Dialogs in any other state are left for a later frame.
            if (dialog.State != ScreenState.Active) continue;
            if (dialog is OpenCaseFlow flow)
            {
                flow.Object.Get<PrizeShowControls>()!.Accept();
                // If cards are offered, the first option found is taken. The test of the card
                // counter needs this to be the 3 cards of its genre.
                if (flow.Object.GetInChildren<CardCaseSelectionVisualsElement>() is { } option && option)
                    option.Object.Get<UIButton>()!.OnTapped();
            }
            else dialog.Close();
        }
    }
}
