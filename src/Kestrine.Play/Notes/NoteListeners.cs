/*
 * Splits the events of taps, flicks, holds and holds with a flick into interfaces of one method
 * each, so that a class implements just those it reacts to. IVisibleInteractionHandler instead
 * pairs the start and the end of a note's visibility, since its implementer needs both to keep its
 * notes up to date.
 */
namespace Kestrine.Play.Notes;

// What notes tell those who draw them. Times are song times.

public interface iTapInteractionTapHitListener { void OnTapHit(double songTime, ScoreType scoreType); }
public interface iTapInteractionTapMissListener { void OnTapMiss(double songTime); }

public interface iFlickInteractionFlickTouchDownListener { void OnFlickTouchDown(double songTime); }
public interface iFlickInteractionFlickHit { void OnFlickHit(double songTime, ScoreType scoreType); }
public interface iFlickInteractionFlickMiss { void OnFlickMiss(double songTime); }

public interface iHoldInteractionHoldStartListener { void OnHoldStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType); }
/// <summary>
/// The only event here that passes on the touch itself.
/// </summary>
public interface iHoldInteractionHoldUpdateListener { void OnHoldUpdate(double songTime, TouchInput touchInput); }
public interface iHoldInteractionHoldStopListener { void OnHoldStop(double songTime); }
public interface iHoldInteractionHoldIntermediateBeatHitListener { void OnHoldIntermediateBeatHit(double songTime); }
public interface iHoldInteractionHoldMissListener { void OnHoldMiss(double songTime); }

public interface iHoldFlickInteractionHoldFlickStartListener
{
    void OnHoldFlickStart(double songTime, double timeOffsetFromSongTimeOfTouch, ScoreType scoreType);
}
/// <summary>
/// A hold with a flick has separate events for a missed start and a missed flick, whereas a plain
/// hold has a single miss event.
/// </summary>
public interface iHoldFlickInteractionHoldFlickStartMissListener { void OnHoldFlickStartMiss(double songTime); }
public interface iHoldFlickInteractionHoldFlickIntermediateBeatHitListener { void OnHoldFlickIntermediateBeatHit(double songTime); }
public interface iHoldFlickInteractionHoldFlickFlickAreaStartListener { void OnHoldFlickFlickAreaStart(double songTime); }
/// <summary>
/// Carries no ScoreType, unlike OnFlickHit. In this group only OnHoldFlickStart reports one.
/// </summary>
public interface iHoldFlickInteractionHoldFlickFlickHitListener { void OnHoldFlickFlickHit(double songTime); }
public interface iHoldFlickInteractionHoldFlickFlickMissListener { void OnHoldFlickFlickMiss(double songTime); }

/// <summary>Keeps the notes that are on the screen.</summary>
public interface IVisibleInteractionHandler
{
    void InteractionVisibleStart(Interaction interaction);
    void InteractionVisibleEnd(Interaction interaction);
}
