using System.Collections;

namespace Kestrine.Game.Configuration;

public interface iAudioInfoDataListener
{
    void AudioInfoDataUpdated(AudioInfo audioInfo);
}

/// <summary>
/// Stores which audio output is used, since each output has its own calibration. It is only updated on request, and then passed to the
/// listeners and the session's rules.
/// </summary>
public sealed class AudioInfoDataProvider(AudioInfoSystem audioInfoSystem)
{
    const string Channel = "Audio";

    readonly List<iAudioInfoDataListener> audioInfoMonitorListeners = [];
    AudioInfo audioInfoData = AudioInfo.Create();

    public AudioInfo AudioInfoData => audioInfoData;

    /// <summary>Adds a listener. If it is added twice, it is called twice.</summary>
    public void AddListener(iAudioInfoDataListener? listener)
    {
        if (listener != null) audioInfoMonitorListeners.Add(listener);
    }

    public void RemoveListener(iAudioInfoDataListener? listener)
    {
        if (listener != null) audioInfoMonitorListeners.Remove(listener);
    }

    public IEnumerator SessionStarted() => Refresh();

    public IEnumerator Refresh() => audioInfoSystem.RetrieveAudioInfo(DelegateResponseHandler.Create<AudioInfoData>(OnRetrieved, OnError));

    public IEnumerator Refresh(Action<AudioInfo>? onComplete)
    {
        yield return Refresh();
        onComplete?.Invoke(audioInfoData);
    }

    public void Debug_PretendWiredOutput() => Pretend(AudioOutputType.Wired);
    public void Debug_PretendBluetoothOutput() => Pretend(AudioOutputType.Bluetooth);
    public void Debug_PretendUnknownOutput() => Pretend(AudioOutputType.Unknown);

    void Pretend(AudioOutputType output)
    {
        Logger.Info(Channel, $"AudioInfoDataProvider - now pretending {output} output.");
        audioInfoData.AudioOutput = output;
        UpdateMetaProvider();
    }

    void OnRetrieved(AudioInfoData facts)
    {
        var (output, bluetooth) = facts switch
        {
            { HasBluetoothData: false } => (AudioOutputType.Unknown, "Unavailable"),
            { IsBluetoothAudioActive: true } => (AudioOutputType.Bluetooth, "True"),
            _ => (AudioOutputType.Wired, "False"),
        };
        audioInfoData = new AudioInfo(facts.Volume, output, facts.BluetoothName);
        var line = Logger.Start.Write("RetrieveAudioInfo Complete, BlueTooth:").Write(bluetooth)
            .Write(" Name:").Write(facts.BluetoothName).Write(" Volume:");
        Logger.Log(facts.HasVolumeData ? line.Write(facts.Volume) : line.Write("Unavailable"), Channel);
        Announce();
    }

    void OnError(IErrorIncident error)
    {
        Logger.Log(Logger.Start.Write("Error calling RetrieveAudioInfo ").Write(error.ToString()), Channel);
        audioInfoData.Reset();
        Announce();
    }

    void Announce()
    {
        foreach (var listener in audioInfoMonitorListeners.ToArray()) listener.AudioInfoDataUpdated(audioInfoData);
        UpdateMetaProvider();
    }

    /// <summary>Passes the audio output to the session's rules. A session that starts later reads the output by itself.</summary>
    void UpdateMetaProvider()
    {
        if (SessionContext.Current) SessionContext.Current.Container.Resolve<MetaAudioInfoDataProvider>()?.UpdateCurrentData(audioInfoData);
    }
}
