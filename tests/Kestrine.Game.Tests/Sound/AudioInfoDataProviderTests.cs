using System.Collections;
using Kestrine.Online.Bridge;
using Kestrine.Rules.Audio;
using Quillon.Base.Async;
using Vantor;

namespace Kestrine.Game.Tests.Sound;

public class AudioInfoDataProviderTests : SoundTest, iAudioInfoPlatform, iAudioInfoDataListener
{
    readonly List<AudioInfo> heard = [];
    Action<IResponseHandler<AudioInfoData>> answer = static _ => { };

    [Fact]
    public void The_audio_output_is_read_from_the_device_and_reset_after_an_error()
    {
        var provider = new AudioInfoDataProvider(new AudioInfoSystem(this));
        provider.AddListener(this);

        AudioInfo Ask(Action<IResponseHandler<AudioInfoData>> how)
        {
            answer = how;
            var done = false;
            Routine.Start(provider.Refresh(_ => done = true));
            FramesUntil(() => done);
            return provider.AudioInfoData;
        }

        var facts = new AudioInfoData();
        Assert.Equal(new AudioInfo(1, AudioOutputType.Unknown, ""), Ask(handler => handler.OnSuccess(facts)));
        facts.SetBluetoothData(true, "Ears");
        facts.SetVolume(0.5f);
        Assert.Equal(new AudioInfo(0.5f, AudioOutputType.Bluetooth, "Ears"), Ask(handler => handler.OnSuccess(facts)));
        facts.SetBluetoothData(false, "");
        Assert.Equal(AudioOutputType.Wired, Ask(handler => handler.OnSuccess(facts)).AudioOutput);
        Assert.Equal(AudioInfo.Create(), Ask(handler => handler.OnError(new ErrorIncident(1, "no", "plugin"))));
        Assert.Equal(4, heard.Count);
    }

    [Fact]
    public void The_audio_output_of_a_phone_is_its_first_bluetooth_device()
    {
        PlatformListener plugin = new((method, _) => method switch
        {
            "getOutputDeviceTypes" => new[] { 2, 8, 8 },
            "getOutputDeviceNames" => new[] { "Speaker", "Ears" },
            _ => 0.25f,
        });
        using var offered = PlatformBridge.Add(AndroidAudioInfoPlatform.ClassName, new PlatformListener((_, _) => plugin));
        AudioInfoDataProvider provider = new(new AudioInfoSystem());
        var done = false;
        Routine.Start(provider.Refresh(_ => done = true));
        FramesUntil(() => done);
        Assert.Equal(new AudioInfo(0.25f, AudioOutputType.Bluetooth, "Ears"), provider.AudioInfoData);
    }

    IEnumerator iAudioInfoPlatform.RetrieveAudioInfoTask(IResponseHandler<AudioInfoData> handler)
    {
        yield return null;
        answer(handler);
    }

    void iAudioInfoDataListener.AudioInfoDataUpdated(AudioInfo audioInfo) => heard.Add(audioInfo);
}
