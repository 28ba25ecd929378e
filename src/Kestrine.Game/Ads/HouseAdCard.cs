using System.Collections;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Game.Ads;

/// <summary>An ad for a song. It covers the whole game until its time is over, or until the player closes it.</summary>
public sealed class HouseAdCard : UIElement
{
    /// <summary>One frame counts for at most this many seconds of watching. Longer frames mean that the window was hidden.</summary>
    const float LongestFrame = 0.25f;
    /// <summary>Seconds for which the success mark is shown before the ad closes.</summary>
    const float Farewell = 0.6f;

    [Authored] SongInfoElement song = null!;
    [Authored] UIButton picture = null!;
    [Authored] UIButton closeButton = null!;
    [Authored] Image ring = null!;
    [Authored] TamberText seconds = null!;
    [Authored] SceneObject doneMark = null!;
    [Authored] FlowMotion animateOut = null!;

    Action onWatched = null!;
    float duration, timeLeft;
    int shownSeconds = -1;
    bool isLeaving;

    protected override void OnCreated() => closeButton.AddListener(Leave);

    /// <param name="onWatched">Called when the card has disappeared, unless the player closed it early.</param>
    public void Setup(SongTemplate advertised, float duration, Action onClicked, Action onWatched)
    {
        this.duration = duration;
        timeLeft = duration;
        this.onWatched = onWatched;
        song.Setup(advertised, variant: null);
        picture.AddListener(onClicked);
        ShowTime();
    }

    protected override void OnUpdate()
    {
        if (isLeaving) return;
        if (Input.WentDown(Key.Escape))
        {
            Leave();
            return;
        }
        timeLeft = Math.Max(0, timeLeft - Math.Min(Time.UnscaledDelta, LongestFrame));
        ShowTime();
        if (timeLeft > 0) return;
        isLeaving = true;
        doneMark.Active = true;
        seconds.Object.Active = false;
        StartRoutine(Go(Farewell));
    }

    void ShowTime()
    {
        ring.FillAmount = timeLeft / duration;
        var whole = (int)MathF.Ceiling(timeLeft);
        if (whole == shownSeconds) return;
        shownSeconds = whole;
        seconds.SetLoc(whole);
    }

    void Leave()
    {
        if (isLeaving) return;
        isLeaving = true;
        StartRoutine(Go(0));
    }

    IEnumerator Go(float after)
    {
        yield return new WaitSeconds(after);
        yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
        // This callback continues the game, which mustn't happen while the card still covers it.
        if (timeLeft <= 0) onWatched();
        Object.Destroy();
    }
}
