using Kestrine.Game.Developer;
using Kestrine.Workshop.Overlay;

[assembly: Feature<OverlayFeature>]

namespace Kestrine.Workshop.Overlay;

public sealed class OverlayFeature : Feature
{
    public override void BindApp(DiVantorContainer container) => container.Bind<IABTestPicker>().From<ABTestPicker>().Lazy();

    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<CheatRunner>();
        container.Bind<SongScoreCheat>();
        container.Bind<AppAttributionDebug>().Lazy();
        container.Bind<ICheatUtils>().From<CheatUtils>();
        container.Bind<OverlayOpener>();
        container.Bind<TransactionInspectorDataCollector>();
    }

    public override void AddSessionScreens(ContextScreens screens, UIConfigScreens templates)
    {
        Add<QAOverlayDialog>("workshop/qa_overlay_dialog", 999);
        Add<TouchDebuggingScreen>("workshop/touch_debugging_screen", 1000);
        screens.AddDialog<CheatCurrenciesScreen>("workshop/cheat_currencies_screen");
        screens.AddDialog<StreamableSpineTestDialog>("workshop/streamable_spine_test_dialog", ScreenPersistenceType.NeverPersist);
        screens.AddDialog<NativeFontFindingDialog>("workshop/native_font_finding_dialog", ScreenPersistenceType.NeverPersist);

        void Add<T>(string template, int order) where T : UIScreen => screens.Add<T>(new VantorAsset { id = template, name = template },
            ScreenLayer.Debug, order, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist);
    }
}
