using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Workshop.Overlay;
using Quillon.UI.Console;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// A bot that plays the game from outside. Nothing is injected: it looks up what it needs when it needs it. Each of its waits has a
/// timeout, after which the bot stops, and <see cref="Failure"/> says what it has waited for.
/// </summary>
public class GameAutoRunner
{
    /// <summary>The default timeout, in seconds of game time. Nothing that a player waits for takes as long.</summary>
    public const float Patience = 60;
    protected const string Channel = "RemoteControl";

    IEnumerator? runEnumerator;
    Routine? runCoroutine;

    public bool Running => runEnumerator != null;
    /// <summary>Why the bot has stopped early, such as "The song didn't begin". Null if it hasn't.</summary>
    public string? Failure { get; private set; }

    /// <summary>
    /// Starts the bot, which mustn't be running. Its routine has no owner, since a restart of the session would stop it otherwise.
    /// </summary>
    public void Start()
    {
        Failure = null;
        GameLogging.HideConsoleOnError();
        runEnumerator = RunToTheEnd();
        var started = Routine.Start(runEnumerator);
        if (Running) runCoroutine = started;
        else started.Stop();
    }

    IEnumerator RunToTheEnd()
    {
        try { yield return Run(); }
        // Restores what the bot has changed, no matter how the run ends.
        finally { if (Running) Stop(); }
    }

    /// <summary>Performs the bot's actions.</summary>
    public virtual IEnumerator Run() { yield return null; }

    public virtual void Stop()
    {
        var running = runCoroutine;
        runEnumerator = null;
        runCoroutine = null;
        running?.Stop();
        Bot.LetGo();
    }

    protected void Fail(string step)
    {
        Failure ??= step;
        Logger.WarnCh(Channel, "The bot has stopped: ", step);
        Stop();
    }

    // Finding services and screens

    /// <summary>Resolves a service from the session, or from the app if there is no session yet.</summary>
    public static T? Resolve<T>() where T : class =>
        SessionContext.Current is { } session && session ? session.Container.Resolve<T>()
        : AppContext.Exists ? AppContext.Instance.Container.Resolve<T>() : null;

    public static T? ResolveFromFrontendContext<T>() where T : class =>
        Resolve<ContextHolder>()?.FrontendContext is { } frontend && frontend ? frontend.Container.Resolve<T>() : null;

    public static T? ResolveFromRhythmGameContext<T>() where T : class =>
        ObjectFinderUtils.GetComponent<GameSceneContext>("RhythmGame") is { } play && play ? play.Container.Resolve<T>() : null;

    public static T? GetScreen<T>() where T : UIScreen => Resolve<UIContainer>()?.GetScreen<T>();

    public static T? FindOpen<T>() where T : UIScreen => Finger.OpenScreens.OfType<T>().LastOrDefault(static screen => screen.CanClose());

    /// <summary>Closes the developers' tools for a film, and keeps them from appearing by themselves.</summary>
    protected static void ClearPicture()
    {
        if (Resolve<PerformanceMonitor>() is { } monitor)
        {
            monitor.EnableAutoShow(false);
            monitor.Hide();
        }
        if (FindOpen<QAOverlayDialog>() is { } overlay) overlay.Close();
    }

    protected static bool IsLocked => Resolve<InteractionLocker>() is { Locked: true };

    // Waiting

    /// <summary>
    /// Waits until a condition is met. It is checked at once, and then in every frame. The bot stops if the time runs out.
    /// </summary>
    /// <param name="what">The <see cref="Failure"/> if the time runs out.</param>
    public IEnumerator WaitUntil(string what, Func<bool> condition, float timeout = Patience)
    {
        for (var end = Time.Now + timeout; !condition(); end += Covered)
        {
            if (Time.Now >= end)
            {
                Fail(Describe(what));
                yield break;
            }
            yield return null;
        }
    }

    static string Describe(string what)
    {
        var screens = string.Join(", ", Finger.OpenScreens.Select(static screen => screen.GetType().Name));
        var locks = Resolve<InteractionLocker>() is { Locked: true } locker
            ? $", locked by {string.Join(", ", locker.Debug_GetLockIds)}" : "";
        return $"{what}. Open are {screens}{locks}";
    }

    public IEnumerator WaitUntilObjectFoundAndPassesTest<T>(Func<T, bool>? testAction = null, float timeout = Patience)
        where T : Component => WaitUntil(
            $"{typeof(T).Name} didn't come",
            () => ObjectFinderUtils.GetComponent<T>() is { } found && testAction?.Invoke(found) != false, timeout);

    /// <summary>
    /// Waits until a screen is open. After the timeout, the bot goes on as if it were: a later step fails if it needs the screen.
    /// </summary>
    public IEnumerator WaitUntilScreenActive<T>(float timeout) where T : UIScreen
    {
        for (var end = Time.Now + timeout; FindOpen<T>() == null && Time.Now < end; end += Covered) yield return null;
    }

    /// <summary>Waits until a screen is closed. A screen that was never loaded counts as closed.</summary>
    public IEnumerator WaitUntilScreenInactive<T>(float timeout = Patience) where T : UIScreen =>
        WaitUntil($"{typeof(T).Name} didn't close", static () => !Finger.OpenScreens.OfType<T>().Any(), timeout);

    // Pressing

    /// <summary>Presses a button as soon as a finger can reach it.</summary>
    /// <param name="complaint">The <see cref="Failure"/> if the button can't be pressed in time.</param>
    public IEnumerator Press(string complaint, Func<UIButton?> find, float timeout = Patience)
    {
        UIButton? found = null;
        yield return WaitUntil(complaint, () => (found = find()) && Finger.IsInReach(found), timeout);
        if (found && Finger.IsInReach(found)) yield return Finger.Tap(found);
    }

    public IEnumerator Press<T>(string button, float timeout = Patience) where T : UIScreen =>
        Press($"\"{button}\" of {typeof(T).Name} couldn't be pressed",
            () => FindOpen<T>() is { } screen ? Find(screen, button) : null, timeout);

    /// <summary>Returns the first button of that name that can be pressed.</summary>
    protected static UIButton? Find(UIScreen screen, string button) =>
        screen.GetAllInChildren<UIButton>().FirstOrDefault(each => each.Name == button && Finger.IsInReach(each));

    /// <summary>Returns a random button that can be pressed, for screens on which something must be chosen.</summary>
    protected static UIButton? FindAny(UIScreen screen) =>
        Random.Shared.GetItems([.. screen.GetAllInChildren<UIButton>().Where(Finger.IsInReach).DefaultIfEmpty()], 1)[0];

    /// <summary>Finds a part of a screen that passes the test, and returns its button.</summary>
    protected static UIButton? FindIn<TScreen, TPart>(Func<TPart, bool>? test = null) where TScreen : UIScreen where TPart : Component =>
        FindOpen<TScreen>() is { } screen
            && screen.GetAllInChildren<TPart>().FirstOrDefault(part => test?.Invoke(part) != false) is { } found
            ? found.Get<UIButton>() : null;

    public IEnumerator PressButtonsUntilScreenClosed<T>(params string[] buttonNames) where T : UIScreen =>
        PressButtonsUntilScreenClosed(ObjectFinderUtils.GetComponent<T>(), buttonNames);

    /// <summary>Waits until the screen opens, and presses its buttons until it closes: all of them, or only those that are named.</summary>
    public IEnumerator PressButtonsUntilScreenClosed(UIScreen? screen, params string[] buttonNames)
    {
        if (!screen) yield break;
        var name = screen.GetType().Name;
        yield return WaitUntil($"{name} didn't open", () => !screen || screen.State != ScreenState.Inactive);

        var end = Time.Now + Patience;
        while (screen && screen.State != ScreenState.Inactive)
        {
            if (Time.Now >= end)
            {
                Fail(Describe($"{name} can't be closed"));
                yield break;
            }

            foreach (var button in IsLocked ? [] : screen.Object.GetAllInChildren<UIButton>().ToArray())
                if (button && (buttonNames.Length == 0 || buttonNames.Contains(button.Name)) && Finger.IsInReach(button))
                    yield return Finger.Tap(button);

            yield return null;
            end += Covered;
        }
    }

    /// <summary>The length of this frame while a developers' tool covers the game, otherwise 0. Timeouts are extended by it.</summary>
    protected static float Covered => ZephConsole.HasKeyboard || FindOpen<QAOverlayDialog>() is { Widget.IsOn: true } ? Time.Delta : 0;
}
