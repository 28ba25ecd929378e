/*
 * Puts a player's box slots into chosen states by running commands on the fixture's client, and
 * shows the row of slots that results. RecordBoxSlots holds the two helpers that both scenes
 * share: BindSlots is passed to PlayerFixture to install the bindings, and AddSlots creates the
 * row on the canvas. SlotsFilling gives the player coins first, creates the row after that, and
 * starts the row's reward animation from Update.
 */
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>
/// The home screen's slots for record boxes: the first box is ready, the second counts down, the third waits, and the fourth slot is still
/// being filled. Below, the dialog that a tap on the second one opens.
/// </summary>
public sealed class RecordBoxSlots : GalleryScene
{
    public override float Duration => 1.2f;

    public override void Build()
    {
        PlayerFixture player = new(BindSlots);
        var slots = player.Get<CampaignGachaBoxesSystem>().GetActiveSlots();
        // Puts one box into each of the slots 0 to 2. The label must exist among the templates:
        // Array.Find returns null for an unknown one, and reading its id would throw.
        foreach (var (label, slot) in (ReadOnlySpan<(string, int)>)[("welcome", 0), ("cards", 1), ("song", 2)])
            player.Client.Execute(new Cheat_MorvicAudit(player.Root)
            {
                cheat = CheatType.ForceGachaBox, value1 = (int)Array.Find(
                    Config.GameConfig.GachaBoxTemplates, box => box.idLabel == label)!.id, longvalue1 = slot,
            });
        // The order of these three commands makes the difference between the slots. The first
        // countdown starts before time is skipped, so the skip counts towards it. The second
        // starts afterwards and is still running when the scene is shown. Slot 2 has a box but
        // gets no countdown.
        player.Client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(player.Root) { slotTemplate = slots[0].template });
        player.Client.Execute(new Cheat_MorvicAudit(player.Root) { cheat = CheatType.SkipTime, value1 = 2 });
        player.Client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(player.Root) { slotTemplate = slots[1].template });
        // Fills the fourth slot to two thirds by writing to the slot itself, not through a
        // command. The multiplication must come first, because 2 / 3 alone is 0 in whole numbers.
        slots[3].currentAmount = slots[3].requiredAmount * 2 / 3;

        // The row is created once the slots have their states, and is then moved up to leave room
        // for the dialog.
        AddSlots(player).Rect.AnchoredPosition = new(0, 760);
        var dialog = player.AddDialog<CampaignGachaBoxSlotDialog>("screens/boxes/open_campaign_gacha_box_confirmation_dialog");
        dialog.Setup(slots[1].template!);
        dialog.Enter();
    }

    /// <summary>
    /// Installs what the row, its dialog and the flying rewards resolve. Both scenes pass it to
    /// PlayerFixture, so a binding that is removed here is missing in both.
    /// </summary>
    internal static void BindSlots(DiVantorContainer container)
    {
        container.Bind<KestrinePooling>();
        container.Bind<FlyingCurrencies>();
        container.Bind<Signal<RefreshCampaignGachaBoxVisuals>>();
        container.Bind<Signal<PlaySongScreenAnimationStart>>();
        container.Bind<Signal<PlaySongScreenAnimationEnd>>();
        container.BindSignal<FtueTriggerEvent>();
        container.Bind<CampaignGachaBoxesVisualController>().Lazy();
        container.Bind<GachaBoxOpener>().Lazy();
        container.Bind<CampaignGachaBoxOpener>().Lazy();
        container.Bind<CurrencyCollector>().Lazy();
        container.BindSignal<ShowPopupWithButtonsEvent>();
        container.Bind<AppStateMonitor>().Lazy();
        container.Bind<MainMenuModel>().Lazy();
        container.Bind<HomePopups>().Lazy();
        container.Bind<BuyingHelper>().Lazy();
        container.Bind<RewardElementTexts>().Lazy();
    }

    /// <summary>
    /// Adds a dark background of 1080 by 1920 and then the row, both to the canvas's bottom layer.
    /// The caller gets the row to place or animate it.
    /// </summary>
    internal static CampaignGachaBoxesElement AddSlots(PlayerFixture player)
    {
        var layer = player.Get<GameCanvas>().BottomLayer;
        Interface.AddImage(layer, "Back", 0, 0, 1080, 1920, Interface.Dark);
        return player.Get<VantorFactory>().InstantiateFromPrefab<CampaignGachaBoxesElement>(
            Assets.Load<Template>("screens/boxes/slots")!.Original, layer.Object)!;
    }
}

/// <summary>The coins that a play earned fly into the slots, and one slot gets its box.</summary>
public sealed class SlotsFilling : GalleryScene
{
    PlayerFixture player = null!;
    /// <summary>
    /// Also tells Update whether the animation is still to be started: it is set at the end of
    /// Build and cleared once the animation runs.
    /// </summary>
    CampaignGachaBoxesElement? row;

    public override float Duration => 4;

    public override void Build()
    {
        player = new(RecordBoxSlots.BindSlots);
        var rewards = player.Get<IRewardSystem>();
        CurrencyRewardTemplate coins = new(player.Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 80 };
        // The transaction is completed before the row is created, so the player already owns the
        // coins when the row is set up.
        rewards.AddRewardFromTemplate(coins, rewards.CreateTransaction(RewardSource.SongEnd), null).Complete();
        row = RecordBoxSlots.AddSlots(player);
    }

    public override void Update(float time)
    {
        if (row == null || time < 1) return;
        // Marks the place on the canvas that is handed to the row as the source of the rewards.
        var source = Interface.Add(player.Get<GameCanvas>().BottomLayer, "From", 500, 1500, 80, 80);
        player.Get<ICoroutineRunner>().StartCoroutine(row.ShowCampaignBoxSlotRewards(source));
        // Without this, each later frame would add another source and start the animation again.
        row = null;
    }
}
