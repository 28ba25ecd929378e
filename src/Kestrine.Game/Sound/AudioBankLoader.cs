using System.Collections;
using Vantor.Sound;

namespace Kestrine.Game.Sound;

/// <summary>Loads sound banks, and keeps each one loaded while it is needed.</summary>
public sealed class AudioBankLoader(
    ICoroutineRunner routineRunner, IPrefsStorage prefsStorage, TesselAssetLoader tesselAssetLoader) : IDiDestroyedHandler
{
    internal const string Channel = "Audio";

    readonly Dictionary<string, AudioBankLoaderBank> banksById = [];
    readonly Dictionary<string, SoundBank> immediateBanks = [];

    public void OnDiDestroyed() => UnloadAllBanks();

    public void UnloadAllBanks()
    {
        foreach (var bank in banksById.Values) bank.Dispose();
        banksById.Clear();
        foreach (var bank in immediateBanks.Values) Engine.Sound.UnloadBank(bank);
        immediateBanks.Clear();
    }

    /// <summary>Passes a bank that is already in memory to the sound engine. To unload the bank, use the same name.</summary>
    public AudioBankLoadResult LoadBankImmediately(string name, SoundBank bank)
    {
        if (immediateBanks.ContainsKey(name)) UnloadImmediatelyLoadedBank(name);
        var result = Engine.Sound.LoadBank(bank);
        if (result != SoundResult.Success) return AudioBankLoaderBank.Refused(result);
        immediateBanks[name] = bank;
        return new(AudioBankLoadResultType.Success);
    }

    public void UnloadImmediatelyLoadedBank(string name)
    {
        if (immediateBanks.Remove(name, out var bank)) Engine.Sound.UnloadBank(bank);
    }

    public void LoadBank(VantorAsset? asset, Action<AudioBankLoadResult>? completion = null) =>
        routineRunner.StartCoroutine(LoadBankCoroutine(asset, completion));

    /// <summary>
    /// Loads a bank, and calls back before the routine ends. Each load has to be released by disposing its lease, or by one call of
    /// <see cref="UnloadBank"/>.
    /// </summary>
    public IEnumerator LoadBankCoroutine(VantorAsset? asset, Action<AudioBankLoadResult>? completion = null)
    {
        if (prefsStorage.GetInt(QuillAudio.WwiseEnabledKey, 1) == 0)
        {
            completion?.Invoke(new(AudioBankLoadResultType.Success));
            yield break;
        }
        if (asset == null)
        {
            completion?.Invoke(new(AudioBankLoadResultType.InvalidBank, "Null Bank"));
            yield break;
        }
        Logger.Log(Logger.Start.Write("AudioBankLoader::LoadBankCoroutine - bank:").Write(asset), Channel);
        if (!banksById.TryGetValue(asset.id, out var bank))
            banksById[asset.id] = bank = new AudioBankLoaderBank(routineRunner, tesselAssetLoader, () => banksById.Remove(asset.id));
        yield return bank.Load(asset, completion);
    }

    public void UnloadBank(VantorAsset? asset)
    {
        if (asset == null || !banksById.TryGetValue(asset.id, out var bank)) return;
        Logger.Log(Logger.Start.Write("AudioBankLoader::UnloadBank - bank:").Write(asset), Channel);
        bank.Unload();
    }

    /// <summary>Whether the bank is loaded, or still being loaded.</summary>
    public bool IsBankLoaded(VantorAsset asset) => banksById.ContainsKey(asset.id) || immediateBanks.ContainsKey(asset.id);

    public bool IsBankLoading(VantorAsset asset) => banksById.TryGetValue(asset.id, out var bank) && bank.IsLoading;

    /// <summary>Makes each bank reload when it is next requested, since its files may have changed.</summary>
    public void ForceRefChangeNextLoad()
    {
        foreach (var bank in banksById.Values) bank.ForceRefChangeNextLoad = true;
    }
}
