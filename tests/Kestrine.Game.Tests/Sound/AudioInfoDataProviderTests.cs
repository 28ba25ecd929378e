using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Rules.Audio;
using Quillon.Base.Async;
using Vantor;

namespace Kestrine.Game.Tests.Sound;

public class AudioInfoDataProviderTests : SoundTest, iAudioInfoPlatform, iAudioInfoDataListener
{
    readonly List<AudioInfo> heard = [];
    Action<IResponseHandler<AudioInfoData>> answer = static _ => { };

    [Fact]
    public void The_device_tells_where_sound_goes_and_an_error_forgets_it()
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

    IEnumerator iAudioInfoPlatform.RetrieveAudioInfoTask(IResponseHandler<AudioInfoData> handler)
    {
        yield return null;
        answer(handler);
    }

    void iAudioInfoDataListener.AudioInfoDataUpdated(AudioInfo audioInfo) => heard.Add(audioInfo);
}
