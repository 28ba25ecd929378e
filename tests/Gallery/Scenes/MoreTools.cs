using Kestrine.Workshop.Cheats;
using Kestrine.Workshop.Overlay;

namespace Gallery.Scenes;

/// <summary>
/// Other dialogs and displays of the developers' tools: all currencies, marks under fingers, and the page for downloadable emojis, which is
/// empty here.
/// </summary>
public sealed class MoreTools : OverlayScene
{
    public override float Duration => 4;

    public override void Build()
    {
        Open();
        var screens = Session.Resolve<ScreenManager>()!;
        At(0, () => screens.RequestDialog<CheatCurrenciesScreen>(static screen => screen.Setup()));
        At(1, () =>
        {
            Canvas.DialogLayer.Object.GetInChildren<CheatCurrenciesScreen>()!.Cancel();
            Quillon.UI.Console.ZephConsole.ActivateMenu("Touches");
        });
        At(3, () =>
        {
            Canvas.DebugLayer.Object.GetInChildren<TouchDebuggingScreen>()!.CloseAndDestroy();
            Quillon.UI.Console.ZephConsole.ActivateMenu("Emojis");
        });
        for (var i = 0; i < 18; i++)
        {
            var step = i;
            At(1.8f + i * 0.05f, () =>
            {
                var phase = step == 0 ? TouchPhase.Began : TouchPhase.Moved;
                Input.Inject(1, phase, new(Display.Width * 0.25f, Display.Height * (0.3f + step * 0.01f)));
                Input.Inject(2, step == 12 ? TouchPhase.Ended : phase, new(Display.Width * 0.7f, Display.Height * 0.5f));
            });
        }
    }
}

/// <summary>The list of the device's fonts, and then one of them with names in many scripts.</summary>
public sealed class SystemFonts : OverlayScene
{
    public override float Duration => 3;

    public override void Build()
    {
        Open();
        At(0, () => Quillon.UI.Console.ZephConsole.ActivateMenu("Fonts"));
        At(1, () => SceneObject.FindAll<NativeFontFindingDialog>()[0].GetAllInChildren<UIButtonText>()
            .First(static button => button.GetInChildren<TamberText>()!.Text == "DejaVuSans").OnTapped());
        At(2, () =>
        {
            SceneObject.FindAll<NativeFontFindingDialog>()[0].Close();
            SceneObject.FindAll<QAOverlayScalingElement>(true)[0].Object.Active = true;
        });
    }
}
