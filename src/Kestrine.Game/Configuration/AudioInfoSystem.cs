using System.Collections;

namespace Kestrine.Game.Configuration;

/// <summary>A device's Bluetooth state and volume, each of which may be unknown.</summary>
public sealed class AudioInfoData
{
    (bool IsActive, string Name)? bluetooth;
    float? volume;

    public bool HasBluetoothData => bluetooth != null;
    public bool HasVolumeData => volume != null;
    public bool IsBluetoothAudioActive => bluetooth?.IsActive ?? false;
    public string BluetoothName => bluetooth?.Name ?? "";
    public float Volume => volume ?? 1;

    public void SetBluetoothData(bool active, string name) => bluetooth = (active, name);
    public void SetVolume(float newVolume) => volume = newVolume;
}

/// <summary>Reads the audio output on one type of device.</summary>
public interface iAudioInfoPlatform
{
    IEnumerator RetrieveAudioInfoTask(IResponseHandler<AudioInfoData> handler);
}

/// <summary>Reads the audio output that the device uses. On a desktop, where it is unknown, the data are empty.</summary>
public sealed class AudioInfoSystem(iAudioInfoPlatform? audioInfoPlatform = null)
{
    readonly iAudioInfoPlatform? audioInfoPlatform = audioInfoPlatform ?? AndroidAudioInfoPlatform.Create();

    public IEnumerator RetrieveAudioInfo(IResponseHandler<AudioInfoData> handler)
    {
        var logged = DelegateResponseHandler.Create(
            _ => Logger.InfoCh("Audio", "Retrieve AudioInfo Success"), success: handler, error: handler);
        if (audioInfoPlatform != null) yield return audioInfoPlatform.RetrieveAudioInfoTask(logged);
        else logged.OnSuccess(new AudioInfoData());
    }
}
