using System.Collections;

namespace Kestrine.Game.Widgets.Currencies;

/// <summary>
/// A group of currency icons that start one after another. Their paths bend alternately to one side and the other, and later icons take
/// wider curves.
/// </summary>
public sealed class FlyingCurrenciesAnimator : UIElement
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly KestrinePooling pool = null!;

    [Authored] FlowChain chain = null!;
    [Authored] ParallelChainStep elementsChain = null!;
    [Authored] int CurrencyCount = 10;
    /// <summary>Seconds that a flight takes if it covers the screen's height or more.</summary>
    [Authored] float MaxDuration = 1;
    /// <summary>Seconds that a very short flight takes.</summary>
    [Authored] float MinDuration = 0.75f;
    [Authored] float DurationDiffBetweenStartAndEnd = 0.3f;
    /// <summary>Seconds until the first icon starts.</summary>
    [Authored] float StartDelay = 0;
    /// <summary>Seconds until the last icon starts.</summary>
    [Authored] float EndDelay = 0.5f;

    readonly List<FlyingCurrencyElement> elements = [];
    FlyingCurrencyDefinition? flyingCurrencyDef;
    Action? onElementStarted, onElementComplete;
    float skipMultiplier = 1;

    public IReadOnlyList<FlyingCurrencyElement> Elements => elements;
    /// <summary>The number of icons, unless a flight overrides it.</summary>
    public int NumElements => CurrencyCount;

    /// <returns>False if no icons could be created.</returns>
    public bool Setup(
        FlyingCurrencyDefinition def, UIRect from, UIRect to, Action? onFlightStart, Action? onFlightComplete, float delay,
        float speedMultiplier, int elementCountOverride)
    {
        var count = elementCountOverride > 0 ? elementCountOverride : CurrencyCount;
        for (var i = 0; i < count; i++)
        {
            if (CreateElement(def) is not { } element || !element) return false;
            element.Object.LocalScale = Vector3.One;
            elements.Add(element);
        }
        if (count < 1) return false;

        flyingCurrencyDef = def;
        onElementStarted = onFlightStart;
        onElementComplete = onFlightComplete;
        skipMultiplier = 1;
        elementsChain.Steps.Clear();
        var distance = Vector2.Distance(from.ScreenArea.Center, to.ScreenArea.Center);
        var shortest = float.Lerp(MinDuration, MaxDuration, Math.Clamp(distance / Display.Height, 0, 1));
        var longest = shortest + DurationDiffBetweenStartAndEnd;
        for (var i = 0; i < count; i++)
        {
            var side = i % 2 == 0 ? Between(0.5f, 1, i) : Between(0.5f, 0, i + 1);
            var duration = RandomiseValue(Between(shortest, longest, i), 0.2f, shortest, longest);
            elements[i].Object.Active = true;
            elements[i].Setup(
                elementsChain, from, to, RandomiseValue(side, 0.1f, 0, 1), (Between(StartDelay, EndDelay, i) + delay) / speedMultiplier,
                duration / speedMultiplier,
                ElementFlightStarted, ElementFlightCompleted);
        }
        return true;

        float Between(float first, float last, int index) =>
            count == 1 ? first : float.Lerp(first, last, Math.Clamp(index / (count - 1f), 0, 1));
    }

    public FlyingCurrencyElement? CreateElement(FlyingCurrencyDefinition def) =>
        def.ElementPrefab is { } template ? pool.TryGetC<FlyingCurrencyElement>(template, Object) : null;

    /// <summary>
    /// Returns a random value that differs from <paramref name="value"/> by at most <paramref name="maxOffset"/>. Values outside the range
    /// are reflected at its limits.
    /// </summary>
    public static float RandomiseValue(float value, float maxOffset, float min, float max)
    {
        var near = value + (Random.Shared.NextSingle() - 0.5f) * 2 * maxOffset;
        if (near < min) return min + (min - near);
        return near > max ? max - (near - max) : near;
    }

    void ElementFlightStarted()
    {
        Post(flyingCurrencyDef?.FlockSpawnAudio);
        onElementStarted?.Invoke();
    }

    void ElementFlightCompleted()
    {
        Post(flyingCurrencyDef?.FlockBankAudio);
        onElementComplete?.Invoke();
    }

    void Post(AudioEvent? sound)
    {
        if (sound != null) eventBus.Fire(new PostAudioEvent(sound));
    }

    public IEnumerator PlayCoroutine(Action<float>? progressCallback)
    {
        if (flyingCurrencyDef is not { } pile) yield break;
        if (pile.AudioSwitch != null) eventBus.Fire(new PostAudioSwitch(pile.AudioSwitch));
        Post(pile.FlockStartAudio);

        var progress = StartRoutine(TellProgress(elements[^1].EndTime, progressCallback));
        yield return chain.PlayCoroutine();

        // After a skip, the flight ends before the progress has reached its end.
        if (progress is { IsDone: false })
        {
            progress.Stop();
            progressCallback?.Invoke(1);
        }

        foreach (var element in elements)
            if (element) element.Reset();
        Post(pile.FlockFinishAudio);
        flyingCurrencyDef = null;
        onElementStarted = null;
        onElementComplete = null;
    }

    IEnumerator TellProgress(float duration, Action<float>? progressCallback)
    {
        for (var timer = 0f; timer <= duration;)
        {
            timer += Time.Delta * skipMultiplier;
            progressCallback?.Invoke(timer / duration);
            if (flyingCurrencyDef?.FlockSeqPercentAudioRTPC is { } parameter) eventBus.Fire(new PostAudioRTPC(parameter, timer / duration));
            yield return null;
        }
        progressCallback?.Invoke(1);
    }

    public void Skip(BaseChainStep.SkipOverrideSettings? settings = null)
    {
        if (settings is { SkipType: BaseChainStep.SkipType.FastForward } faster) skipMultiplier = faster.SkipSpeed;
        if (chain.IsPlaying && chain.ActiveStep is { } step && step) step.Skip(settings);
    }

    public void Cleanup()
    {
        foreach (var element in elements)
            if (element) KestrinePooling.Release(element.Object);
        elements.Clear();
        onElementStarted = null;
        onElementComplete = null;
    }
}
