/*
 * Turns the mutator templates of a play into rules that change how visible notes are.
 * MutatorController creates a mutator for each template that it knows, and passes on requests for
 * a note's alpha. The alpha depends on the progress through the song and on the note's position on
 * the track, so the fade can shift as the song goes on.
 */
namespace Kestrine.Play.Notes;

/// <summary>An additional rule that makes a play harder.</summary>
public interface iGameMutator
{
    /// <summary>
    /// Must be called before the alpha is requested, with the template type that belongs to the
    /// mutator, since the implementations cast it.
    /// </summary>
    void Setup(GameMutatorTemplate template);
    void Reset();
}

public interface iInteractionAlphaGameMutator
{
    float GetInteractionAlpha(float songFraction, float fractionBetweenStartAndPerfectOfTrack);
}

/// <summary>Notes become invisible before they reach the perfect line.</summary>
public sealed class FadingNotesGameMutator : iGameMutator, iInteractionAlphaGameMutator
{
    FadingNotesGameMutatorTemplate template = null!;

    public void Setup(GameMutatorTemplate template) => this.template = (FadingNotesGameMutatorTemplate)template;
    public void Reset() { }

    /// <summary>
    /// With 0.6 at the start of the song and 0.4 at its end, this is 0.5 halfway through. Lerp
    /// doesn't clamp, so a songFraction outside 0 to 1 goes beyond these values.
    /// </summary>
    public float GetFadeOutFraction(float songFraction) =>
        float.Lerp(template.FadeOutFractionAtStartOfSong, template.FadeOutFractionAtEndOfSong, songFraction);

    public float GetFadeOutDurationFraction(float songFraction) =>
        float.Lerp(template.FractionToFadeAtStartOfSong, template.FractionToFadeAtEndOfSong, songFraction);

    public float GetInteractionAlpha(float songFraction, float fractionBetweenStartAndPerfectOfTrack)
    {
        // With a fade-out fraction of 0.5 and a duration of 0.2, the alpha is 1 up to 0.5, 0.5 at
        // 0.6, and 0 beyond 0.7. If the duration is 0, the checks return before the division.
        float past = fractionBetweenStartAndPerfectOfTrack - GetFadeOutFraction(songFraction),
            duration = GetFadeOutDurationFraction(songFraction);
        if (past <= 0) return 1;
        return past >= duration ? 0 : 1 - past / duration;
    }
}

/// <summary>Notes become visible only shortly before they reach the perfect line.</summary>
public sealed class LateNotesGameMutator : iGameMutator, iInteractionAlphaGameMutator
{
    LateNotesGameMutatorTemplate template = null!;

    public void Setup(GameMutatorTemplate template) => this.template = (LateNotesGameMutatorTemplate)template;
    public void Reset() { }

    public float GetFadeInFraction(float songFraction) =>
        float.Lerp(template.FadeInFractionAtStartOfSong, template.FadeInFractionAtEndOfSong, songFraction);

    public float GetFadeInDurationFraction(float songFraction) =>
        float.Lerp(template.FractionToFadeAtStartOfSong, template.FractionToFadeAtEndOfSong, songFraction);

    public float GetInteractionAlpha(float songFraction, float fractionBetweenStartAndPerfectOfTrack)
    {
        // Here the fraction marks the end of the fade, not its start. With 0.6 and a duration of
        // 0.2, the alpha is 0 at 0.3, 0.5 at 0.5, and 1 from 0.6 on. A duration of 0 never reaches
        // the division.
        float left = GetFadeInFraction(songFraction) - fractionBetweenStartAndPerfectOfTrack,
            duration = GetFadeInDurationFraction(songFraction);
        if (left >= duration) return 0;
        return left <= 0 ? 1 : 1 - left / duration;
    }
}

public sealed class MutatorController
{
    readonly List<iGameMutator> mutators = [];
    /// <summary>
    /// The members of mutators that change the alpha, in the same order.
    /// </summary>
    readonly List<iInteractionAlphaGameMutator> interactionAlphaMutators = [];

    public bool HasInteractionAlphaMutators => interactionAlphaMutators.Count > 0;

    public void Setup(IReadOnlyList<GameMutatorTemplate> templates)
    {
        // Both lists are emptied so that a repeated Setup doesn't keep mutators of the previous
        // one.
        mutators.Clear();
        interactionAlphaMutators.Clear();
        foreach (var template in templates)
        {
            iGameMutator? mutator = template switch
            {
                FadingNotesGameMutatorTemplate => new FadingNotesGameMutator(),
                LateNotesGameMutatorTemplate => new LateNotesGameMutator(),
                _ => null,
            };
            // Templates of other types are skipped without an error.
            if (mutator == null) continue;
            // Comes before the mutator is added, so that the lists only hold mutators that have
            // their template.
            mutator.Setup(template);
            mutators.Add(mutator);
            if (mutator is iInteractionAlphaGameMutator alpha) interactionAlphaMutators.Add(alpha);
        }
    }

    /// <summary>
    /// Resets the existing mutators, which keep their templates. It creates none; only Setup does.
    /// </summary>
    public void RebuildMutators() => mutators.ForEach(static mutator => mutator.Reset());

    /// <summary>Returns the alpha of notes at a position on the track. If several mutators change it, only the first one is used.</summary>
    public float GetInteractionAlpha(float songFraction, float fractionBetweenStartAndPerfectOfTrack) =>
        HasInteractionAlphaMutators
            ? interactionAlphaMutators[0].GetInteractionAlpha(songFraction, fractionBetweenStartAndPerfectOfTrack) : 1;
}
