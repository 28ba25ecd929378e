/*
 * Defines a family of game mutators, which their Kind numbers tell apart. One fades notes in, the
 * other fades them out, both with separate values for the song's start and end.
 */
namespace Kestrine.Model.Play;

[Family]
public partial class GameMutatorTemplate : TesselItem;

[Kind(2)]
public partial class LateNotesGameMutatorTemplate : GameMutatorTemplate
{
    [F(1)] public float FadeInFractionAtStartOfSong;
    [F(2)] public float FadeInFractionAtEndOfSong;
    [F(3)] public float FractionToFadeAtStartOfSong;
    [F(4)] public float FractionToFadeAtEndOfSong;
}

[Kind(3)]
public partial class FadingNotesGameMutatorTemplate : GameMutatorTemplate
{
    [F(1)] public float FadeOutFractionAtStartOfSong;
    [F(2)] public float FadeOutFractionAtEndOfSong;
    [F(3)] public float FractionToFadeAtStartOfSong;
    [F(4)] public float FractionToFadeAtEndOfSong;
}
