/*
 * Runs the life of one loading screen: Setup passes in colours and song, EnterCoroutine plays the
 * opening animation, and CloseCoroutine plays the closing one followed by the optional outro.
 * Meanwhile SetProgress stores the load's progress, and OnUpdate moves the bar towards a blend of
 * that and the elapsed time. WaitForLoadingScreenLoadComplete holds its caller until the minimum
 * time is over or a skip button is pressed. The elapsed time is shared by the bar and this wait,
 * and closing the screen pushes it to the minimum.
 */
using System.Collections;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Game.UI.Loading;

/// <summary>Covers the UI while something loads: at least for its minimum time, unless the player skips.</summary>
public class LoadingScreen : UIScreen
{
    [Authored] FlowMotion? AnimateInDefault = null;
    [Authored] FlowMotion? AnimateOutDefault = null;
    [Authored] SceneObject? LoadingBarGameObjectDefault = null;
    [Authored] Image? loadingProgressFill = null;
    /// <summary>In seconds.</summary>
    [Authored] public float MinimumVisibleTime { get; set; }
    /// <summary>The share of the progress bar that follows the load. The remaining part follows the minimum time.</summary>
    [Authored] float FractionOfVisibleLoadForProgress = 0.5f;
    [Authored] bool CanSkipAfterRealLoad = false;
    [Authored] UIButton[] SkipButtons = [];
    [Authored] Gradient? defaultGradient = null;
    [Authored] GradientExtension? gradientExtensions = null;
    [Authored] float gradientTweenSecs = 0.5f;
    [Authored] LoadingScreenUIExtra[] uiExtras = [];
    [Authored] CanvasGroup? loadingTipsGroup = null;

    Color gradientTop, gradientBottom;
    bool skipTransitionInAnimation, skipTransitionOutAnimation, skipLoad;
    /// <summary>
    /// A negative progress means that none has been reported since the screen began to enter.
    /// </summary>
    float loadingProgress = -1, timeLoading;

    public LoadingScreenDataProvider? LoadingScreenDataProvider { get; private set; }

    /// <summary>Whether the screen has a button to skip it. Input must be unlocked for that.</summary>
    public bool AllowEventSystem => CanSkipAfterRealLoad && Array.Exists(SkipButtons, static button => button);

    /// <summary>Played after the animation with which the screen closes.</summary>
    protected virtual GroupChainStep? OutroSeq => null;

    /// <summary>
    /// The filter runs anew in each loop, so an extra that is destroyed while the screen closes is
    /// left out of the later CloseComplete calls.
    /// </summary>
    IEnumerable<LoadingScreenUIExtra> PresentExtras => uiExtras.Where(static extra => extra);

    protected override void OnCreated()
    {
        if (defaultGradient is not null)
            SetGradient(defaultGradient.Evaluate(0), defaultGradient.Evaluate(1), tween: false);
        ShowBar(false);
        SkipButtons.TryAddListener(HandleSkipButtonPressed);
    }

    public void Setup(LoadingScreenDataProvider data)
    {
        LoadingScreenDataProvider = data;
        if (data.HasGradientValues)
            SetGradient(data.GradientBaseColor, data.GradientDarkColor, tween: false);
        // Set before the screen appears, otherwise its previous song would be visible at first.
        if (GetInChildren<ILoadingScreenSong>(true) is { } song) song.SetupForSong(data.Beatmap);
    }

    public void SetGradient(Color top, Color bottom, bool tween)
    {
        if (!gradientExtensions) return;
        // Copies of the starting colours, because Apply overwrites the fields at each step.
        // Blending from the fields themselves would start from an already blended colour every
        // time.
        var fromTop = gradientTop;
        var fromBottom = gradientBottom;
        if (tween)
            Tweens.To(static () => 0f, Apply, 1, gradientTweenSecs).SetOwner(this);
        else
            Apply(1);

        void Apply(float fraction)
        {
            gradientTop = Color.Lerp(fromTop, top, fraction);
            gradientBottom = Color.Lerp(fromBottom, bottom, fraction);
            gradientExtensions.SetColours(gradientTop, gradientTop, gradientBottom, gradientBottom);
        }
    }

    void ShowBar(bool show) => GameObjectUtils.SetActiveIfExists(LoadingBarGameObjectDefault, show);

    // Entering and closing

    public override IEnumerator EnterCoroutine()
    {
        // Reset at the call and not at the coroutine's first step, since this method isn't an
        // iterator. The overload with a parameter leaves both values as they are.
        timeLoading = 0;
        skipLoad = false;
        return EnterCoroutine(skipTransitionInAnimation: false);
    }

    public IEnumerator EnterCoroutine(bool skipTransitionInAnimation)
    {
        foreach (var extra in PresentExtras)
            extra.AboutToOpen(this);
        this.skipTransitionInAnimation = skipTransitionInAnimation;
        return base.EnterCoroutine();
    }

    protected override IEnumerator TransitionIn()
    {
        // Drops the progress of an earlier showing, so the bar stays hidden and empty until
        // SetProgress is called.
        loadingProgress = -1;
        if (loadingProgressFill)
            loadingProgressFill.FillAmount = 0;
        ShowBar(false);

        if (!skipTransitionInAnimation && OutroSeq is { } outro && outro)
        {
            // Reset, since it may have been skipped the last time.
            outro.SetStep(BaseChainStep.PlaySteps.Preparing);
            outro.Prepare();
        }

        if (!AnimateInDefault)
            Logger.WarnCh(Channel, "Loading screen transition type has not been set");
        else if (skipTransitionInAnimation)
        {
            AnimateInDefault.PlayForward();
            AnimateInDefault.Skip();
            yield return null;
        }
        else
            yield return AnimateInDefault.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    public override IEnumerator CloseCoroutine(Action? onComplete = null) => CloseCoroutine(skipTransitionOutAnimation: false, onComplete);

    public IEnumerator CloseCoroutine(bool skipTransitionOutAnimation, Action? onComplete = null)
    {
        // Ends the wait for the minimum time.
        timeLoading = MinimumVisibleTime;
        foreach (var extra in PresentExtras)
            extra.AboutToClose(this);
        this.skipTransitionOutAnimation = skipTransitionOutAnimation;
        yield return base.CloseCoroutine(onComplete);
        foreach (var extra in PresentExtras)
            extra.CloseComplete(this);
    }

    protected override IEnumerator TransitionOut()
    {
        if (AnimateOutDefault && skipTransitionOutAnimation)
        {
            AnimateOutDefault.PlayForward();
            AnimateOutDefault.Skip();
        }
        else if (AnimateOutDefault)
            yield return AnimateOutDefault.PlayCoroutine(SequenceEventActions.PlayFromStart);
        if (OutroSeq is { } outro && outro)
            yield return outro.Play(skipTransitionOutAnimation ? new(BaseChainStep.SkipType.Immediate, 1) : null, 1);
        ShowBar(false);
    }

    // Progress

    /// <param name="percent">0 to 1.</param>
    public void SetProgress(float percent)
    {
        // Only the target is stored here. OnUpdate moves the fill, so a jump in progress still
        // looks smooth.
        ShowBar(true);
        loadingProgress = percent;
    }

    protected override void OnUpdate()
    {
        // The opening animation doesn't count towards the minimum time.
        if (State is ScreenState.Active or ScreenState.TransitioningOut)
            timeLoading += Time.Delta;
        if (loadingProgress < 0 || !loadingProgressFill) return;
        // Without a minimum time, the time's share counts as complete, which also avoids a
        // division by zero.
        var timeShare = MinimumVisibleTime <= 0 ? 1 : timeLoading / MinimumVisibleTime;
        // With a minimum of 4 s, 1 s elapsed, a progress of 0.8 and a fraction of 0.5, the target
        // is halfway between 0.25 and 0.8, that is 0.525.
        var target = float.Lerp(timeShare, loadingProgress, FractionOfVisibleLoadForProgress);
        // The bar moves by at most its full length per second, or five times that once the target
        // is above 0.9, so that it ends quickly. In a frame of 0.02 s that is 0.02 or 0.1.
        var step = (target > 0.9f ? 5 : 1) * Time.Delta;
        loadingProgressFill.FillAmount += Math.Clamp(target - loadingProgressFill.FillAmount, -step, step);
    }

    /// <summary>
    /// A press counts only if skipping is allowed, and then holds until the next normal entry. A
    /// press during the load is remembered, so the later wait ends at once.
    /// </summary>
    void HandleSkipButtonPressed() => skipLoad |= CanSkipAfterRealLoad;

    public IEnumerator WaitForLoadingScreenLoadComplete()
    {
        // The first check ends the wait if the screen is destroyed meanwhile.
        while (this && !skipLoad && timeLoading < MinimumVisibleTime)
            yield return null;
        if (skipLoad)
            Logger.LogCh("Loading", $"Skipped loading screen after:{timeLoading:0.##}");
    }

    public void SetLoadingTipsVisibility(bool visible, float fadeDuration)
    {
        if (!loadingTipsGroup) return;
        // Without a duration there is no tween: the group is switched at once, and its object is
        // activated or deactivated with it.
        if (fadeDuration <= 0)
        {
            loadingTipsGroup.Alpha = visible ? 1 : 0;
            loadingTipsGroup.Object.Active = visible;
            return;
        }
        // A group that was inactive fades in from nothing, whatever alpha it had before. An active
        // one continues from its current alpha, so a change of direction doesn't jump.
        if (!loadingTipsGroup.Object.Active)
            loadingTipsGroup.Alpha = 0;
        loadingTipsGroup.Object.Active = true;
        Tweens.To(
            () => loadingTipsGroup.Alpha, alpha => loadingTipsGroup.Alpha = alpha, visible ? 1 : 0,
            fadeDuration).SetOwner(loadingTipsGroup);
    }
}
