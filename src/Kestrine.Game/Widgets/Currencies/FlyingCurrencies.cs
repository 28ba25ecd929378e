using System.Collections;
namespace Kestrine.Game.Widgets.Currencies;

/// <summary>Animates groups of currency icons, which fly from where a reward was won to its counter.</summary>
public sealed class FlyingCurrencies
{
    /// <summary>The most elements of a kind that are pooled in advance.</summary>
    const int MaxPrePooledElements = 5;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly KestrinePooling pool = null!;

    UIRect flyingElementLayer = null!;
    float globalSpeedMultiplier = 1;
    readonly List<FlyingCurrenciesAnimator> flying = [];

    public bool AnimatingCurrencies => flying.Count > 0;

    public void SetSpeedMultiplier(float multiplier) => globalSpeedMultiplier = multiplier;
    public void ResetSpeedMultiplier() => globalSpeedMultiplier = 1;

    /// <summary>Speeds up all running flights, and those that follow until the speed is reset.</summary>
    public void Hurry(float speed)
    {
        globalSpeedMultiplier = speed;
        foreach (var flock in flying)
            if (flock) flock.Skip(new(BaseChainStep.SkipType.FastForward, speed));
    }

    public record struct FlyingCurrenciesSetup
    {
        public FlyingCurrencyDefinition FlyingCurrencyDefinition;
        public UIRect Source, Destination;
        public float Delay;
        /// <summary>Called with the icon's number, from 1, and the share of all icons that have started or landed.</summary>
        public Action<int, float>? OnElementFlightStarted, OnElementFlightEnded;
        public Action? OnComplete;
        public Action<float>? ProgressCallback;
        public bool LockInteractions;
        /// <summary>The number of icons. If 0 or negative, the template's own number is used.</summary>
        public int ElementCountOverride;
    }

    [Inject]
    void OnInject(GameCanvas gameCanvas)
    {
        flyingElementLayer = gameCanvas.FlyingElementsLayer;
        Dictionary<VantorAsset, int> sizes = [];
        foreach (var pile in GetPiles())
        {
            if (pile.prefab is { } flock) sizes.TryAdd(flock, pile.PrefabPoolCount);
            if (pile.ElementPrefab is { } element)
                sizes[element] = Math.Max(sizes.GetValueOrDefault(element), Math.Min(MaxPrePooledElements, pile.ElementPrefabPoolCount));
        }
        foreach (var (asset, size) in sizes) pool.PrePool(asset, size);
    }

    IEnumerable<FlyingCurrencyDefinition> GetPiles()
    {
        var ofCurrencies = gameConfig.Currencies.Where(static currency => !currency.deprecated)
            .SelectMany(static currency => (FlyingCurrencyDefinition?[])[currency.flyingCurrenciesSmallPile,
                currency.flyingCurrenciesMediumPile, currency.flyingCurrenciesLargePile]);
        var ofGrades = gameConfig.Grades.SelectMany(
            static grade => (FlyingCurrencyDefinition?[])[grade.flyingCurrenciesToHolder, grade.flyingCurrenciesToMainMenuHolder]);
        return ofCurrencies.Concat(ofGrades).Append(gameConfig.SongCollectionSettings.HeartFlyingCurrency)
            .Append(gameConfig.Audio.StarsFlyToSongFlyingCurrency).OfType<FlyingCurrencyDefinition>();
    }

    /// <returns>The group of icons, whose flight can be skipped, or null if there is none. OnComplete is called in any case.</returns>
    public FlyingCurrenciesAnimator? AnimateCurrency(FlyingCurrenciesSetup setup)
    {
        var flock = setup.FlyingCurrencyDefinition.prefab is { } template
            ? pool.TryGetC<FlyingCurrenciesAnimator>(template, flyingElementLayer.Object) : null;
        coroutineRunner.StartCoroutine(Fly(setup, flock));
        return flock;
    }

    IEnumerator Fly(FlyingCurrenciesSetup setup, FlyingCurrenciesAnimator? flock)
    {
        IEventBus? locked = setup.LockInteractions ? eventBus : null;
        using var inputLock = locked.LockInteraction(setup.FlyingCurrencyDefinition.idLabel);

        if (!flock)
        {
            setup.OnComplete?.Invoke();
            yield break;
        }

        flying.Add(flock);
        flock.Object.LocalScale = Vector3.One;
        try
        {
            int started = 0, landed = 0;
            var pileSpeed = setup.FlyingCurrencyDefinition.SpeedMultiplier;
            var isReady = flock.Setup(
                setup.FlyingCurrencyDefinition, setup.Source, setup.Destination,
                () => setup.OnElementFlightStarted?.Invoke(++started, (float)started / flock.Elements.Count),
                () => setup.OnElementFlightEnded?.Invoke(++landed, (float)landed / flock.Elements.Count),
                setup.Delay, (pileSpeed > 0 ? pileSpeed : 1) * globalSpeedMultiplier, setup.ElementCountOverride);
            if (isReady) yield return flock.PlayCoroutine(setup.ProgressCallback);
        }
        finally
        {
            // Called even if the flight was stopped, since other code may be waiting for this callback.
            try { setup.OnComplete?.Invoke(); }
            finally { PutAway(flock); }
        }
    }

    void PutAway(FlyingCurrenciesAnimator flock)
    {
        flying.Remove(flock);
        if (!flock) return;
        flock.Cleanup();
        KestrinePooling.Release(flock.Object);
    }
}
