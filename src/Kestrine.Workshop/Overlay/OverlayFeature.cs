using Kestrine.Game.Developer;
using Kestrine.Game.Server;
using Kestrine.Workshop.Overlay;

[assembly: Feature<OverlayFeature>]

namespace Kestrine.Workshop.Overlay;

public sealed class OverlayFeature : Feature
{
    public override void BindApp(DiVantorContainer container) => container.Bind<IABTestPicker>().From<ABTestPicker>().Lazy();

    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<CheatRunner>();
        container.Bind<ICheatUtils>().From<CheatUtils>();
        container.Bind<OverlayOpener>();
    }

    public override void AddSessionScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.Add<QAOverlayDialog>(new VantorAsset { id = "workshop/qa_overlay_dialog", name = "workshop/qa_overlay_dialog" },
            ScreenLayer.Debug, 999, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist);
}
