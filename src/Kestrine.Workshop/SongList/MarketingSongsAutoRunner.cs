using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;
using Kestrine.Workshop.Bots;

namespace Kestrine.Workshop.SongList;

/// <summary>Lets a bot play the selected songs for videos, all of them in each language. The song list has to be open.</summary>
/// <param name="songs">Ids of charts, not the charts themselves: a change of language reloads the configuration.</param>
/// <param name="languages">Empty for the current language only.</param>
public sealed class MarketingSongsAutoRunner(IReadOnlyCollection<uint> songs, IReadOnlyCollection<string> languages) : GameAutoRunner
{
    public override IEnumerator Run()
    {
        var usual = Lang.Language;
        foreach (var language in languages.DefaultIfEmpty(usual))
        {
            yield return ChangeLanguage(language);
            foreach (var song in songs) yield return Film(song);
        }
        yield return ChangeLanguage(usual);
        Stop();
    }

    IEnumerator ChangeLanguage(string language)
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
