using Kestrine.Game.Start;
using Kestrine.Screens.Promotions;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel that gives the gifts for returning players at once, without weeks of absence.</summary>
public sealed class QAOverlayReactivationElement : QAOverlayElement
{
    [Inject] readonly ContextHolder contextHolder = null!;
    [Inject] readonly ICoroutineRunner runner = null!;

    ToolDropDown gifts = null!;

    protected override void Setup(ToolList controls)
    {
        controls.Status("Gifts for a comeback");
        gifts = controls.DropDown([.. gameConfig.ReactivationBundles.Select(static gift => gift.idLabel)]);
        controls.Button("Come back to this gift", Show);
    }

    void Show()
    {
        if (!CheckChoice(gifts)) return;
        if (contextHolder.FrontendContext is not { } menus || !menus
            || menus.Container.Resolve<ReactivationBundlesController>() is not { } controller)
        {
            cheats.Say("Only in the menus.");
            return;
        }
        Close();
        runner.StartCoroutine(controller.ShowReactivationBundle(gameConfig.ReactivationBundles[gifts.Selected], debugCheat: true));
    }
}
