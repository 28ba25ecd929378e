using System.Collections;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.FirstRun;

namespace Kestrine.Workshop.Bots;

// Closes tutorials, dialogs and popups that get in the bot's way.
public sealed partial class KestrineAutoRunner
{
    /// <summary>Screens that can only be left after something was chosen on them.</summary>
    static readonly Type[] choices = [typeof(OpenCaseFlow), typeof(FreeSongChoicePromoScreen)];

    readonly List<FtueTriggerEvent> ftueEvents = [];
    Routine? ftueClearer;
    Signal<FtueTriggerEvent>? heard;

    /// <summary>Whether the bot is just closing something that is in its way.</summary>
    public bool DealingWithFtue { get; set; }

    /// <summary>
    /// Closes tutorials, dialogs and popups that are in the bot's way, until this routine is stopped. The bot itself needn't be running.
    /// </summary>
    public IEnumerator FtueClearer()
    {
        DealingWithFtue = false;
        while (true)
        {
            Listen();
            var screen = IsLocked ? null : Finger.OpenScreens.LastOrDefault(IsInTheWay);
            if (screen is CreateProfileScreen profile) profile.SetName(setup is { ProfileName: not "" and var name } ? name : "AutoRunner");
            var exit = screen ? FindExit(screen) : null;
            DealingWithFtue = exit;
            if (exit) yield return Finger.Tap(exit);
            yield return null;
        }
    }

    /// <summary>Whether to close the screen. The dialog of a slot isn't closed, since the bot opens it itself.</summary>
    static bool IsInTheWay(UIScreen screen) => Finger.IsInTheWay(screen) && screen is not CampaignGachaBoxSlotDialog;

    static UIButton? FindExit(UIScreen screen) => choices.Contains(screen.GetType()) ? FindAny(screen) : Finger.FindExit();

    void Listen()
    {
        var signal = Resolve<Signal<FtueTriggerEvent>>();
        if (signal == heard) return;
        heard = signal;
        signal?.AddUnique(HandleFtueEvent);
    }

    void StopListening()
    {
        heard?.Remove(HandleFtueEvent);
        heard = null;
        ftueEvents.Clear();
    }

    public void HandleFtueEvent(FtueTriggerEvent evt)
    {
        Logger.LogCh(Channel, "EventAdded: ", evt.EventType, " - ", IsFtueEventComplete(evt));
        ftueEvents.Add(evt);
    }

    public static bool IsFtueEventComplete(FtueTriggerEvent evt) =>
        evt.ResultOutput is not { ActionComplete: false, ActionCoroutine: { IsDone: false } };

    public IEnumerator WaitOnFtueEvents()
    {
        while (ftueEvents.Count > 0)
        {
            var evt = ftueEvents[0];
            yield return WaitUntil($"The lesson for {evt.EventType} never ended", () => IsFtueEventComplete(evt));
            Logger.LogCh(Channel, "Event Is Complete... Removing: ", evt.EventType);
            ftueEvents.RemoveAt(0);
        }
    }
}
