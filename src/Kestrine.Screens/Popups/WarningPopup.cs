namespace Kestrine.Screens.Popups;

/// <summary>A short notice that goes by itself when its animation ends.</summary>
public sealed class WarningPopup : UIDialog
{
    [Authored] TamberText text = null!;
    [Authored] FlowMotion anim = null!;

    protected override void OnStarted() => anim.Settings.OnSequenceComplete.Add(() => Close());

    public void Setup(TamberLangTranslator? message)
    {
        text.SetLoc(message);
        anim.PlayFromStart();
    }
}
