using System.Collections;
using Kestrine.Rules.Execution;

namespace Kestrine.Workshop.Overlay;

/// <summary>Which game this is and who plays it; the way to a new session, and past the first lessons.</summary>
public sealed class QAOverlayInfoElement : QAOverlayElement
{
    [Inject] readonly IMorvicPlayerData playerData = null!;

    protected override void Setup(ToolList controls)
    {
        controls.Status($"{AppConfig.EndPointName} {AppConfig.AppVersion}\n{playerData.Clide}");
        controls.Button("Copy the player's id", () =>
        {
            Clipboard.Text = playerData.Clide ?? "";
            cheats.Say("Copied");
        });
        controls.Button("Begin a new session", FlushAndRestart);
        controls.Button("Skip the lessons (the game restarts)", () => StartRoutine(SkipTutorial()));
    }

    IEnumerator SkipTutorial()
    {
        yield return cheatUtils.SkipTutorialCoroutine(true, -1, -1);
        FlushAndRestart();
    }
}
