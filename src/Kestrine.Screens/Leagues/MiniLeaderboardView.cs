using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Leaderboards;
using Vantor.Animation;

namespace Kestrine.Screens.Leagues;

/// <summary>
/// A short ranking with the leader, the player, and those next to the player. When places change, the rows slide, appear and disappear.
/// </summary>
public sealed class MiniLeaderboardView : Component
{
    const float Unmoved = 1;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] int displayCount = 3;
    /// <summary>
    /// The space between rows. If the prefab's layout defines the height of a row, this space is added both above and below it.
    /// </summary>
    [Authored] float rowSpacing = 5;
    [Authored] LeagueLeaderboardElement itemPrefab = null!;
    [Authored] TamberText? userPosTxt = null;
    [Authored] SceneObject? userRankedUpGO = null, userRankedDownGO = null;
    /// <summary>Shown between the leader and the rows near the player, if there are other players between them.</summary>
    [Authored] SceneObject? skippedMark = null;
    /// <summary>Played after each change in the ranking has been animated.</summary>
    [Authored] FlowMotion? hasChangesAni = null;
    [Authored] float rowChangeAni_Duration = 1, rowChangeAni_FadeOutDuration = 0.5f;
    /// <summary>The duration of a change is multiplied by this, unless the player has risen.</summary>
    [Authored] float rowChangeAni_SpeedMultiForNonUserUp = 0.75f;
    [Authored] float rowChangeAni_Delay = 0.5f;
    [Authored] Ease rowChangeAni_Ease = Ease.InOutCirc;

    readonly List<LeagueLeaderboardElement> spawnedItems = [], sleptItems = [];
    List<LeagueLeaderboardListData> entries = [];
    /// <summary>The player's index in the ranking. -1 until the player was shown.</summary>
    int drawnUserIndex = -1;

    float RowHeight
    {
        get
        {
            var height = itemPrefab.Get<LayoutElement>() is not { } layout || !layout ? 0
                : layout.Preferred.Y > 0 ? layout.Preferred.Y : layout.Min.Y;
            return height > 0 ? height + 2 * rowSpacing : itemPrefab.Object.Rect!.Height + rowSpacing;
        }
    }

    protected override void OnCreated()
    {
        itemPrefab.Object.Active = false;
        // The rows may have been drawn before the view was ever active.
        if (drawnUserIndex < 0) GameObjectUtils.SetActiveIfExists(skippedMark, false);
    }

    protected override void OnDisabled() => ResetHasChangesState();

    public void ResetHasChangesState()
    {
        if (hasChangesAni) hasChangesAni.RestoreToOriginalState();
    }

    public LeagueLeaderboardElement? TryFindElement(string accountId) =>
        spawnedItems.Find(element => element.Config?.Player?.Clide == accountId);

    /// <summary>Shows the rows, the best first. Does nothing if the player isn't among them.</summary>
    public void Setup(IReadOnlyList<LeagueLeaderboardListData> records)
    {
        if (!TryTake(records, out var user)) return;
        var before = spawnedItems.ToList();
        foreach (var (index, slot) in GetSlots(user))
        {
            var element = FindOrCreateElement(entries[index], out _);
            before.Remove(element);
            element.Object.Rect!.AnchoredPosition = GetPlace(slot);
        }
        before.ForEach(Release);
        ShowUser(user);
        GameObjectUtils.SetActiveIfExists(userRankedUpGO, false);
        GameObjectUtils.SetActiveIfExists(userRankedDownGO, false);
    }

    /// <summary>Animates the change from the rows that were shown last to the given ones.</summary>
    /// <param name="mutesFall">
    /// Whether no sound is played if the player falls. For changes that are shown in many steps, of which only one makes a sound.
    /// </param>
    public IEnumerator AnimateChanges(IReadOnlyList<LeagueLeaderboardListData> records, bool mutesFall = false)
    {
        var previousUser = drawnUserIndex;
        if (previousUser < 0)
        {
            Setup(records);
            yield break;
        }

        if (!TryTake(records, out var user)) yield break;
        // A player without a score has no rank to lose, so the sound of a lost rank isn't played.
        if (!entries[user].RankedDown || entries[user].Score > 0 && !mutesFall) UpdateAudioForPlayerChange(entries[user]);

        var speed = user < previousUser || rowChangeAni_SpeedMultiForNonUserUp <= 0 ? 1 : rowChangeAni_SpeedMultiForNonUserUp;
        var slideTime = rowChangeAni_Duration * speed;
        var fadeTime = rowChangeAni_FadeOutDuration * speed;

        var userSlot = GetUserDisplayIndexForListIndex(user);
        var left = spawnedItems.ToList();
        var hasMoved = false;
        foreach (var (index, slot) in GetSlots(user))
        {
            var element = FindOrCreateElement(entries[index], out var isNew);
            left.Remove(element);
            if (isNew)
            {
                // A new row slides in from the slot that it would have had before the change. If the player's place is still the same, the
                // row slides in from below.
                var from = user == previousUser ? displayCount : slot + user - previousUser;
                if (slot > userSlot && from <= userSlot) from--;
                element.Object.Rect!.AnchoredPosition = GetPlace(index == 0 ? 0.5f : from);
                Fade(element, 0, 1, index == 0 ? fadeTime : slideTime);
            }
            hasMoved |= Slide(element, slot, isNew && index == 0 ? fadeTime : slideTime) != null;
        }

        foreach (var element in left)
        {
            spawnedItems.Remove(element);
            var index = entries.FindIndex(row => row.Player == element.Config!.Player);
            // A row that has just passed the player slides upwards.
            var slot = index < 0 ? displayCount
                : user != previousUser ? index + userSlot - user
                : index < user ? 1
                : displayCount;
            var slide = Slide(element, slot, slideTime);
            var fade = Fade(element, 1, 0, fadeTime);
            (slide ?? fade).OnComplete(() => Sleep(element));
            hasMoved = true;
        }

        ShowUser(user);
        if (hasMoved) yield return new WaitSeconds(slideTime + rowChangeAni_Delay);
        if (hasChangesAni && !hasChangesAni.IsPlaying) hasChangesAni.PlayFromStart();
    }

    bool TryTake(IReadOnlyList<LeagueLeaderboardListData> records, out int user)
    {
        entries = [.. records];
        user = entries.FindIndex(static row => row.IsUser);
        return user >= 0 && entries[user].Position > 0;
    }

    // Slots are counted from the top.

    /// <summary>Returns the slot for the player's row. There is a row below it, unless the player is the last.</summary>
    int GetUserDisplayIndexForListIndex(int index)
    {
        var last = entries.Count - 1;
        if (index < displayCount - 2) return index;
        return index == last ? Math.Min(index, displayCount - 1) : Math.Clamp(displayCount - 2, 0, last);
    }

    /// <summary>Returns the visible rows in drawing order: the leader's row covers the others, and the player's covers them all.</summary>
    IEnumerable<(int Index, int Slot)> GetSlots(int user)
    {
        var userSlot = GetUserDisplayIndexForListIndex(user);
        for (var slot = 1; slot < displayCount; slot++)
            if (slot != userSlot && user + slot - userSlot < entries.Count) yield return (user + slot - userSlot, slot);
        if (userSlot > 0) yield return (0, 0);
        yield return (user, userSlot);
    }

    Vector2 GetPlace(float slot) => new(0, -slot * RowHeight);

    /// <summary>Moves a row to a slot. Returns null if the row is already there.</summary>
    Tween? Slide(LeagueLeaderboardElement element, int slot, float seconds)
    {
        var rect = element.Object.Rect!;
        var place = GetPlace(slot);
        if (Vector2.DistanceSquared(rect.AnchoredPosition, place) <= Unmoved) return null;
        return Tweens.To(
            () => rect.AnchoredPosition, now => rect.AnchoredPosition = now, place, seconds).SetEase(rowChangeAni_Ease).SetOwner(element);
    }

    static Tween Fade(LeagueLeaderboardElement element, float from, float to, float seconds)
    {
        SetAlpha(element, from);
        return Tweens.To(() => from, now => SetAlpha(element, now), to, seconds).SetOwner(element);
    }

    /// <summary>Sets the opacity of a row. A row without a CanvasGroup only slides, and stays opaque.</summary>
    static void SetAlpha(LeagueLeaderboardElement element, float alpha)
    {
        if (element.Get<CanvasGroup>() is { } group && group) group.Alpha = alpha;
    }

    // Rows

    LeagueLeaderboardElement FindOrCreateElement(LeagueLeaderboardListData row, out bool isNew)
    {
        var element = spawnedItems.Find(known => known.Config?.Player == row.Player);
        isNew = element == null;
        if (element == null)
        {
            element = sleptItems.Count > 0 ? sleptItems[^1] : vantorFactory.InstantiateFromPrefab(itemPrefab, itemPrefab.Object.Parent)!;
            sleptItems.Remove(element);
            spawnedItems.Add(element);
            element.Object.Active = true;
        }

        // An earlier animation may still be running.
        Tweens.KillAll(element);
        SetAlpha(element, 1);
        if (element.Config == row) element.Refresh();
        else element.Config = row;
        element.Object.SiblingIndex = int.MaxValue;
        return element;
    }

    void Release(LeagueLeaderboardElement element)
    {
        spawnedItems.Remove(element);
        Sleep(element);
    }

    void Sleep(LeagueLeaderboardElement element)
    {
        sleptItems.Add(element);
        element.Object.Active = false;
    }

    // Marks beside the rows

    void ShowUser(int user)
    {
        drawnUserIndex = user;
        if (skippedMark)
        {
            skippedMark.Active = user > GetUserDisplayIndexForListIndex(user);
            skippedMark.SiblingIndex = int.MaxValue;
        }

        var row = entries[user];
        if (row.RankedUp || row.RankedDown)
        {
            GameObjectUtils.SetActiveIfExists(userRankedUpGO, row.RankedUp);
            GameObjectUtils.SetActiveIfExists(userRankedDownGO, row.RankedDown);
        }

        if (!userPosTxt) return;
        if (row.Score < 1) userPosTxt.SetLoc("rank-not-set-dash");
        else userPosTxt.SetLocOrdinal(row.Position);
    }

    public void UpdateAudioForPlayerChange(LeagueLeaderboardListData? user)
    {
        if (user == null) return;
        quillAudio.PostEvent(user.RankedUp ? gameConfig.Audio.LeaderboardEventPositionImprove
            : user.RankedDown ? gameConfig.Audio.LeaderboardEventPositionWorsen
            : gameConfig.Audio.LeaderboardEventPositionStaySame);
    }
}
