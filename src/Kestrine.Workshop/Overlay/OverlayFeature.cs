/*
 * Registers the overlay's services, bound either for the app or for a session, and the screens and
 * dialogs that a session can open. OverlayOpener and the panels later request these screens by
 * type, so a type requested there has to be added here.
 */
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
        Add<QAOverlayDialog>(templates.QAOverlayDialog, 999);
        // Has the higher order of the two screens on the debug layer, 1000 against 999.
        Add<TouchDebuggingScreen>(templates.TouchDebuggingScreen, 1000);
        screens.AddDialog<CheatCurrenciesScreen>(templates.CheatCurrenciesScreen);
        screens.AddDialog<StreamableSpineTestDialog>("workshop/streamable_spine_test_dialog", ScreenPersistenceType.NeverPersist);
        screens.AddDialog<NativeFontFindingDialog>(templates.NativeFontFinderDialog, ScreenPersistenceType.NeverPersist);

        // These screens are created on request and not persisted, so OverlayOpener keeps the
        // references and destroys both screens itself.
        void Add<T>(VantorAsset? template, int order) where T : UIScreen =>
            screens.Add<T>(template, ScreenLayer.Debug, order, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist);
    }
}
