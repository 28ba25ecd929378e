using System.Collections;
using Vantor.Sound;

namespace Kestrine.Game.Sound;

/// <summary>One sound bank with its reference count. The bank is unloaded when the count is 0 and no load is running.</summary>
sealed class AudioBankLoaderBank(ICoroutineRunner routineRunner, TesselAssetLoader tesselAssetLoader, Action gone) : IDisposable
{
    enum LoadStateType { Unloaded, Loading, Loaded }

    /// <summary>One reference to the bank. It is released when the lease is disposed, unless the bank was replaced meanwhile.</summary>
    sealed class Lease(AudioBankLoaderBank bank, int generation) : IDisposable
    {
        bool disposed;

        public void Dispose()
        {
            if (disposed) return;
            disposed = true;
            if (generation == bank.generation) bank.Unload();
        }
    }

    readonly List<Action<AudioBankLoadResult>> onLoadListeners = [];
    VantorAsset? audioAsset;
    SoundBank? soundBank;
    LoadStateType loadState;
    int refCount, generation;

    public bool ForceRefChangeNextLoad { get; set; }
    public bool IsLoading => loadState == LoadStateType.Loading;

    public IEnumerator Load(VantorAsset asset, Action<AudioBankLoadResult>? completion)
    {
        if (audioAsset != null && (audioAsset != asset || ForceRefChangeNextLoad)) Replace(asset);
        audioAsset = asset;
        refCount++;

        if (loadState == LoadStateType.Loaded)
        {
            completion?.Invoke(Succeeded());
            yield break;
        }

        if (completion != null) onLoadListeners.Add(completion);
        var mine = generation;
        if (!IsLoading)
        {
            loadState = LoadStateType.Loading;
            // Loaded in a separate routine, since the caller's routine may be stopped while other callers wait for the bank.
            routineRunner.StartCoroutine(Fetch(asset, mine));
        }

        while (mine == generation && IsLoading) yield return null;
    }

    IEnumerator Fetch(VantorAsset asset, int mine)
    {
        ObjectLoadResult<TesselAssetObjectWrapper<SoundBank>> result = default;
        yield return tesselAssetLoader.LoadObjectAsyncCoroutine<SoundBank>(asset, loaded => result = loaded);
        var bank = result.Object?.Object;
        result.Object?.Dispose();
        // From here on, the sound engine keeps the bank in memory. If Assets kept the bank, too, its memory would never be freed.
        Assets.Forget<SoundBank>(asset.id);
        if (mine != generation)
            Logger.WarnCh(
                AudioBankLoader.Channel, "Audio bank load complete callback is ignored as we have changed config. ", asset.id, ": ",
                asset.bundle_id);
        else
            Finish(bank, result.IsError ? result.Error : "unknown error");
    }

    public void Unload()
    {
        if (refCount == 0) return;
        refCount--;
        Logger.Log(
            Logger.Start.Write("AudioBankLoader::Unload - bank:").Write(audioAsset!).Write(" refCount for bank now:").Write(refCount),
            AudioBankLoader.Channel);
        if (refCount == 0 && !IsLoading) Leave();
    }

    public void Dispose()
    {
        generation++;
        refCount = 0;
        if (soundBank) Engine.Sound.UnloadBank(soundBank);
        soundBank = null;
        loadState = LoadStateType.Unloaded;
        Answer(() => new(AudioBankLoadResultType.ErrorLoading, "The bank was unloaded while it was loading."));
    }

    public static AudioBankLoadResult Refused(SoundResult result) => new(AudioBankLoadResultType.ErrorLoading, "Wwise Result:" + result);

    void Replace(VantorAsset asset)
    {
        ForceRefChangeNextLoad = false;
        Logger.InfoCh(
            AudioBankLoader.Channel, "Unloading audio bank due to different reference (config changed): ", asset.id, ": ", asset.bundle_id);
        Dispose();
    }

    void Finish(SoundBank? loaded, string error)
    {
        var result = loaded ? Engine.Sound.LoadBank(loaded) : SoundResult.Fail;
        if (result != SoundResult.Success)
        {
            refCount = 0;
            loadState = LoadStateType.Unloaded;
            gone();
            Answer(() => loaded ? Refused(result) : new(AudioBankLoadResultType.ErrorLoading, error));
            return;
        }
        soundBank = loaded;
        loadState = LoadStateType.Loaded;
        Answer(Succeeded);
        // The bank may no longer be needed by now.
        if (refCount == 0) Leave();
    }

    void Leave()
    {
        Dispose();
        gone();
    }

    AudioBankLoadResult Succeeded() => new(AudioBankLoadResultType.Success, Lease: new Lease(this, generation));

    void Answer(Func<AudioBankLoadResult> result)
    {
        Action<AudioBankLoadResult>[] waiting = [.. onLoadListeners];
        onLoadListeners.Clear();
        foreach (var listener in waiting) listener(result());
    }
}

static class VantorAssetLogging
{
    /// <summary>Writes an asset's id and origin to a log line.</summary>
    public static CharArray Write(this CharArray line, VantorAsset asset) =>
        line.Write(asset.id).Write(" (").Write(asset.bundle_id).Write(")");
}
