namespace Kestrine.Screens.Totaliser;

/// <summary>A totaliser is over, and the player still has rewards there.</summary>
public sealed class TotaliserEvent_EndedDialog : UIDialog
{
    /// <param name="onCompleteCallback">Once the dialog has gone.</param>
    public void Setup(LiveOpsTotaliserEvent evt, Action? onCompleteCallback) { }
}
