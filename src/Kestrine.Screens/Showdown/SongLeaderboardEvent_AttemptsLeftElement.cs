using Quillon.UI.Animation.Controls;

namespace Kestrine.Screens.Showdown;

/// <summary>Shows a marker for each attempt, which is on if the player still has that attempt.</summary>
public sealed class SongLeaderboardEvent_AttemptsLeftElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject(Optional = true)] readonly UserLiveOpsEvents? userLiveOpsEvents = null;

    [Authored] SongLeaderboardEvent_AttemptLeftElement? Prefab = null;
    /// <summary>
    /// Whether the element shows the attempts of the current showdown automatically, without a call of
    /// <see cref="Set(LiveOpsLeaderboardEvent, bool)"/>.
    /// </summary>
    [Authored] bool autoSet = false;

    readonly List<SongLeaderboardEvent_AttemptLeftElement> spawned = [];

    [Inject]
    void HidePrefab() => GameObjectUtils.SetActiveIfExists(Prefab, false);

    protected override void OnStarted()
    {
        if (autoSet && userLiveOpsEvents?.FindAnyTyped<LiveOpsLeaderboardEvent>() is { } running) Set(running, playAnimation: false);
    }

    public void Set(LiveOpsLeaderboardEvent game, bool playAnimation) => Set(game.NumAttemptsLeft, game.NumAttemptsGiven, playAnimation);

    /// <summary>Shows how many attempts are left. This can be more than the total if the player has bought some.</summary>
    public void Set(int left, int total, bool playAnimation)
    {
        if (!Prefab) return;
        total = Math.Max(left, total);
        while (spawned.Count < total) spawned.Add(vantorFactory.InstantiateFromPrefab(Prefab, Prefab.Object.Parent)!);
        for (var i = 0; i < spawned.Count; i++)
        {
            spawned[i].Object.Active = i < total;
            if (i < total) spawned[i].Set(i < left, playAnimation);
        }
    }
}

public sealed class SongLeaderboardEvent_AttemptLeftElement : UIElement
{
    [Authored] FlowToggle toggle = null!;
    [Authored] FlowMotion? attemptUsedAnimation = null;

    public void Set(bool isOn, bool playAnimation)
    {
        if (toggle.IsOn && !isOn && playAnimation && attemptUsedAnimation) attemptUsedAnimation.PlayFromStart();
        toggle.IsOn = isOn;
    }
}
