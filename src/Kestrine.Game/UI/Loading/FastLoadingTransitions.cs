/*
 * Raises the global time scale while interaction is locked and sets it back to 1 on unlock. Init
 * listens for lock changes only if the developer setting is on. While locked, this object is in
 * the updater, so Update can follow the loading screen as it starts and stops transitioning in.
 */
namespace Kestrine.Game.UI.Loading;

/// <summary>Speeds up the game for developers while input is locked, as during transitions.</summary>
public sealed class FastLoadingTransitions : IUpdatableBehaviour, IDiDestroyedHandler
{
    const float WhileLocked = 2, WhileLoadingScreenComes = 7;

    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly LoadingScreenController loadingScreen = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly EventBus eventBus = null!;

    bool locked;

    [Inject]
    void Init()
    {
        if (deviceSettings.Developer.DebugSettings_FastLoadingAnimations.Value)
            eventBus.AddListener<InteractionLockStateChanged>(OnLockChanged);
    }

    public void OnDiDestroyed() => eventBus.RemoveListener<InteractionLockStateChanged>(OnLockChanged);

    void OnLockChanged(InteractionLockStateChanged change)
    {
        // Repeated events are ignored, so the object isn't added twice.
        if (change.LockEnabled == locked) return;
        locked = change.LockEnabled;
        if (locked)
            updater.AddUpdatable(this);
        else
            updater.RemoveUpdatable(this);
        // Once unlocked, the updater no longer calls this, so the scale is reset here.
        Update();
    }

    public void Update()
    {
        if (!locked) Time.Scale = 1;
        else Time.Scale = loadingScreen.TransitioningIn ? WhileLoadingScreenComes : WhileLocked;
    }
}
