using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>The slots on the home screen: one can be opened, one counts down, one waits, and one fills. Below, what a tap on the second one shows.</summary>
public sealed class RecordBoxSlots : GalleryScene
{
    public override float Duration => 1.2f;

    public override void Build()
    {
        PlayerInterface player = new(container =>
        {
            container.Bind<KestrinePooling>().Lazy();
            container.Bind<FlyingCurrencies>().Lazy();
            container.Bind<Signal<RefreshCampaignGachaBoxVisuals>>();
            container.Bind<CampaignGachaBoxesVisualController>().Lazy();
            container.Bind<CampaignGachaBoxOpener>().Lazy();
            container.Bind<CurrencyCollector>().Lazy();
        });
        var slots = player.Get<CampaignGachaBoxesSystem>().GetActiveSlots();
        foreach (var (label, slot) in (ReadOnlySpan<(string, int)>)[("welcome", 0), ("cards", 1), ("song", 2)])
            player.Client.Execute(new Cheat_MorvicAudit(player.Root)
            {
                cheat = CheatType.ForceGachaBox, value1 = (int)Array.Find(Config.GameConfig.GachaBoxTemplates, box => box.idLabel == label)!.id, longvalue1 = slot,
            });
        player.Client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(player.Root) { slotTemplate = slots[0].template });
        player.Client.Execute(new Cheat_MorvicAudit(player.Root) { cheat = CheatType.SkipTime, value1 = 2 });
        player.Client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(player.Root) { slotTemplate = slots[1].template });
        slots[3].currentAmount = slots[3].requiredAmount * 2 / 3;

        var canvas = player.Get<GameCanvas>();
        Interface.AddImage(canvas.BottomLayer, "Back", 0, 0, 1080, 1920, Interface.Dark);
        var row = player.Get<VantorFactory>().InstantiateFromPrefab<CampaignGachaBoxesElement>(Assets.Load<Template>("screens/boxes/slots")!.Original, canvas.BottomLayer.Object)!;
        row.Rect.AnchoredPosition = new(0, 760);
        var dialog = player.AddDialog<CampaignGachaBoxSlotDialog>("screens/boxes/slot_dialog");
        dialog.Setup(slots[1].template!);
        dialog.Enter();
    }
}
