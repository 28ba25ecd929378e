/*
 * Adds animated emojis to a dialog by copying one prefab in the scene. Listen connects the buttons
 * once and disables both add buttons if the config has no emojis. AddEmoji picks a template,
 * copies the prefab, sets the copy up and remembers it, so that later duplicates can be drawn from
 * what is shown.
 */
using Kestrine.Game.Widgets.Cosmetics;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows emojis that are downloaded from the server. Buttons add a random one, or another copy of one that is shown.</summary>
public sealed class StreamableSpineTestDialog : UIDialog
{
    public enum eAddType { Random, Dupe }

    [Authored] UIButton addRandomButton = null!;
    [Authored] UIButton addDupeButton = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] StreamableEmoji streamableEmojiPrefab = null!;
    /// <summary>Shown in place of the emojis while there are none.</summary>
    [Authored] SceneObject nothing = null!;

    readonly List<StreamableEmoji> loadedStreamableEmojis = [];

    static LiveOpsEmojiTemplate[] Known => Config.LiveOpsEmojiConfigHandle.Data.LiveOpsEmojis;

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        addRandomButton.AddListener(() => AddEmoji(eAddType.Random));
        addDupeButton.AddListener(() => AddEmoji(eAddType.Dupe));
        SetPrefabsVisible(false);
        nothing.Active = Known.Length == 0;
        addDupeButton.Interactable = !nothing.Active;
        addRandomButton.Interactable = !nothing.Active;
    }

    public void SetPrefabsVisible(bool visible) => streamableEmojiPrefab.Object.Active = visible;

    public void AddEmoji(eAddType type)
    {
        var known = Known;
        if (known.Length == 0) return;
        // A duplicate is drawn from the copies, not from distinct emojis: with A, A and B shown, A
        // has a chance of 2 in 3. With none shown yet, the first known emoji is used.
        var template = type == eAddType.Random ? known[Random.Shared.Next(known.Length)]
            : loadedStreamableEmojis.Count == 0 ? known[0]
            : loadedStreamableEmojis[Random.Shared.Next(loadedStreamableEmojis.Count)].LiveOpsEmojiTemplate;
        // The prefab is active only while it is copied, so the copy starts active and the prefab
        // itself stays hidden.
        SetPrefabsVisible(true);
        var emoji = vantorFactory!.InstantiateFromPrefab(streamableEmojiPrefab, streamableEmojiPrefab.Object.Parent)!;
        SetPrefabsVisible(false);
        emoji.Setup(template);
        loadedStreamableEmojis.Add(emoji);
    }
}
