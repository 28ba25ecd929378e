using System.Collections;
using Kestrine.Online.Bridge;

namespace Kestrine.Game.Configuration;

/// <summary>
/// Reads the audio output from the game's plugin on a phone: whether Bluetooth is used, the device's name, and the volume.
/// </summary>
public sealed class AndroidAudioInfoPlatform(IPlatformObject nativeAudioInfoPlatform) : iAudioInfoPlatform
{
    public const string ClassName = "vav.odozizedozez.sharedaudioinfo.AudioInfoPlatform";
    const int TYPE_BLUETOOTH_A2DP = 8;

    /// <summary>Returns null if there is no such plugin.</summary>
    public static AndroidAudioInfoPlatform? Create() => PlatformBridge.Create(ClassName) is { } plugin ? new(plugin) : null;

    public IEnumerator RetrieveAudioInfoTask(IResponseHandler<AudioInfoData> handler)
    {
        yield return null;

        AudioInfoData data = new();
        try
        {
            var types = nativeAudioInfoPlatform.Call<int[]>("getOutputDeviceTypes") ?? [];
            var names = nativeAudioInfoPlatform.Call<string[]>("getOutputDeviceNames") ?? [];
            var volume = nativeAudioInfoPlatform.Call<float>("getVolume");
            var bluetooth = Array.IndexOf(types, TYPE_BLUETOOTH_A2DP);
            data.SetBluetoothData(bluetooth >= 0, bluetooth >= 0 && bluetooth < names.Length ? names[bluetooth] ?? "" : "");
            data.SetVolume(volume);
        }
        catch (Exception e)
        {
            Logger.WarnCh("Audio", "The device can't tell where its sound goes:", e);
            data = new();
        }

        handler.OnSuccess(data);
    }
}
