using System.Collections;

namespace Kestrine.Game.Sound;

/// <summary>Result of preparing a song. An error's text begins with a line break.</summary>
public readonly record struct MusicPlayerDataLoadResult(bool Success, string? Error, MusicPlayerData MusicPlayerData)
{
    public MusicPlayerDataLoadResult AppendError(string? error) =>
        this with { Success = false, Error = Error + "\n" + (string.IsNullOrEmpty(error) ? "UNKNOWN ERROR" : error) };
}

/// <summary>A song that is being prepared or played, with the lease of its sound bank.</summary>
public sealed class MusicPlayerData(SongTemplate song, QuillAudio quillAudio, AudioBankLoader audioBankLoader,
    ICoroutineRunner routineRunner, Signal<MusicStarted> musicStartedDispatcher)
{
    IDisposable? lease;
    bool unloaded;

    public SongTemplate songTemplate => song;

    public void Load(Action<MusicPlayerDataLoadResult>? completion = null) => routineRunner.StartCoroutine(DoLoad(completion));

    public void Play(AudioTemplate audio)
    {
        quillAudio.PostSwitch(song.WwiseSwitch);
        if (audio.MusicBPM is { } tempo) quillAudio.PostRtpc(tempo.rtpcId, song.BPM);
        if (audio.MusicBPMRatio is { } ratio) quillAudio.PostRtpc(ratio.rtpcId, song.BPM / 120);
        quillAudio.PostEvent(audio.AudioIsDownloadedStateTrigger);
        musicStartedDispatcher.Dispatch(new MusicStarted(song));
    }

    /// <summary>Releases the song's bank. If it is still loading, it is released as soon as possible.</summary>
    public void Unload()
    {
        unloaded = true;
        lease?.Dispose();
        lease = null;
    }

    IEnumerator DoLoad(Action<MusicPlayerDataLoadResult>? completion)
    {
        var result = new MusicPlayerDataLoadResult(true, null, this);
        if (lease != null) yield return null;
        else
            yield return audioBankLoader.LoadBankCoroutine(song.audioAsset, bank =>
            {
                lease = bank.Lease;
                if (unloaded) Unload();
                if (!bank.Success)
                    result = result.AppendError("BANK LOAD ERROR: " + (string.IsNullOrEmpty(bank.Error) ? "UNKNOWN" : bank.Error));
            });
        completion?.Invoke(result);
    }
}

public readonly record struct MusicStarted(SongTemplate SongTemplate);
