/*
 * Looks up the template for a kind of note, and gives null for a missing set, an empty entry or an
 * unlisted kind, so callers need to check only the result.
 */
namespace Kestrine.Play.NoteVisuals;

public static class InteractionPrefabSetExtensions
{
    public static VantorAsset? GetTemplate(this RhythmGameInteractionPrefabSet? set, GameInteractionType kind) => kind switch
    {
        GameInteractionType.Tap => set?.tap,
        GameInteractionType.Hold => set?.hold,
        GameInteractionType.Flick => set?.flick,
        GameInteractionType.HoldFlick => set?.holdflick,
        GameInteractionType.SwitchHold => set?.switchhold,
        GameInteractionType.SwitchHoldFlick => set?.switchholdflick,
        _ => null,
    };
}
