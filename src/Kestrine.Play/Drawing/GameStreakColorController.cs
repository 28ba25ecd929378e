/*
 * Keeps a start colour set, a target set and the fraction between them, from which the current
 * colours are blended on demand. SetStreakColor either jumps to new colours or starts a fade.
 * Update then ticks the tweener, which reports each step to TimeBasedTweenerChanged, and that
 * stores the fraction and notifies the listeners. The constructor registers for updates and
 * destruction, and OnDiDestroyed ends both the updates and the notifications.
 */
using Vantor.Animation;

namespace Kestrine.Play.Drawing;

/// <summary>Fades the streak's colours from one milestone to the next, and notifies all listeners.</summary>
public sealed class GameStreakColorController : IUpdatableBehaviour, ITimeBasedTweenerChangeListener, IDiDestroyedHandler
{
    readonly IDiUpdater updater;
    readonly GameConfig gameConfig;
    readonly TimeBasedTweener streakColorTweener;
    /// <summary>The capacity suffices for all notes of a song. A list that grows in the middle of a song would allocate memory.</summary>
    readonly ListenerList<IGameStreakColorsChangeListener> listeners = new(1024);
    GameStreakColors previousStreakColors, destinationStreakColors;
    float currentPercentOfStreakColor;

    public GameStreakColorController(GameConfig gameConfig, IDiUpdater updater, IDiDestroyer destroyer)
    {
        this.gameConfig = gameConfig;
        this.updater = updater;
        streakColorTweener = new(this);
        updater.AddUpdatable(this);
        destroyer.AddDestroyable(this);
    }

    public GameStreakColors CurrentGameStreakColors =>
        GameStreakColors.BlendGameStreakColors(previousStreakColors, destinationStreakColors, currentPercentOfStreakColor);

    public void OnDiDestroyed()
    {
        updater.RemoveUpdatable(this);
        listeners.Clear();
    }

    public void Update() => streakColorTweener.Tick(0);

    public void AddChangeListener(IGameStreakColorsChangeListener? listener, bool notifyImmediately)
    {
        // With notifyImmediately, a listener that joins during a fade gets the blended colours at
        // once and needn't wait for the next step.
        listeners.Add(listener);
        if (notifyImmediately && listener != null) NotifyImmediately(listener);
    }

    public void RemoveChangeListener(IGameStreakColorsChangeListener? listener) => listeners.Remove(listener);

    public void NotifyImmediately(IGameStreakColorsChangeListener listener) => listener.GameStreakColorsChanged(CurrentGameStreakColors);

    public void SetStreakColor(StreakColorData streakData, bool instant)
    {
        var colors = streakData.Colors;
        if (instant)
        {
            // Stops a running fade, which would otherwise go on changing the fraction and
            // notifying listeners.
            streakColorTweener.Reset();
            // With equal start and target, the blend gives these colours at once.
            previousStreakColors = colors;
            destinationStreakColors = colors;
            currentPercentOfStreakColor = 1;
            Notify();
        }
        else if (!colors.IsEqualTo(destinationStreakColors))
        {
            // The current blend must be read before the target and fraction change. If a fade from
            // A to B is at 0.4 when C arrives, the new fade starts from that mixture, so the
            // colours don't jump.
            previousStreakColors = CurrentGameStreakColors;
            destinationStreakColors = colors;
            currentPercentOfStreakColor = 0;
            // The fade lasts 0.5 seconds if no default streak colours are configured. Listeners
            // hear of it when the tweener first reports a step.
            streakColorTweener.TweenForSystemTime(
                gameConfig.TopOfFunnelConfig.DefaultSongStreakColors?.TweenBetweenStreakColorsDuration ?? 0.5f, Ease.Linear);
        }
    }

    public void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value)
    {
        currentPercentOfStreakColor = value;
        Notify();
    }

    void Notify()
    {
        foreach (var listener in listeners) listener.GameStreakColorsChanged(CurrentGameStreakColors);
    }
}
