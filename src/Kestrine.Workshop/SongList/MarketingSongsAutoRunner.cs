using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;
using Kestrine.Workshop.Bots;

namespace Kestrine.Workshop.SongList;

/// <summary>
/// Plays songs of somebody's choice to be filmed, one after another, and all of them in each language. The song list has to be open.
/// </summary>
/// <param name="songs">Numbers of charts: a new language brings a new configuration.</param>
/// <param name="languages">None for the present one.</param>
public sealed class MarketingSongsAutoRunner(IReadOnlyCollection<uint> songs, IReadOnlyCollection<string> languages) : GameAutoRunner
{
    public override IEnumerator Run()
    {
        var usual = Lang.Language;
        foreach (var language in languages.DefaultIfEmpty(usual))
        {
            yield return Speak(language);
            foreach (var song in songs) yield return Film(song);
        }
        yield return Speak(usual);
        Stop();
    }

    IEnumerator Speak(string language)
    {
        if (language == Lang.Language) yield break;
        Resolve<LocalisationSystem>()!.SetNewLanguage(language);
        yield return WaitUntil($"The game never spoke {language}", () => language == Lang.Language);
    }

    IEnumerator Film(uint song)
    {
        yield return WaitUntil("The songs never came", static () => FindOpen<BeatmapSongListScreen>() && !IsLocked);
        ClearPicture();
        var beatmap = Config.SongConfig.Beatmaps.First(beatmap => beatmap.id == song);
        ResolveFromFrontendContext<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(Resolve<PlaySetups>()!.Create(beatmap)));
        KestrineAutoRunner player = new() { PlaysForever = true };
        yield return player.PlaySongToEnd();
        if (player.Failure is { } failure) Fail(failure);
        yield return WaitUntilScreenActive<SongResultsScreen>(30);
        yield return PressButtonsUntilScreenClosed(FindOpen<SongResultsScreen>(), "Continue");
    }
}
