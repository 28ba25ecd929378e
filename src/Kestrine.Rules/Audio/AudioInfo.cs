namespace Kestrine.Rules.Audio;

/// <summary>Where the sound goes and how loud it is.</summary>
public record struct AudioInfo(float Volume, AudioOutputType AudioOutput, string BluetoothOutputName)
{
    public readonly bool IsBluetooth => AudioOutput == AudioOutputType.Bluetooth;

    /// <summary>Returns the state before the device has reported anything.</summary>
    public static AudioInfo Create() => new(-1, AudioOutputType.Unknown, "");

    public void Reset() => this = Create();
}

/// <summary>The device's last report of its audio output, for the rules that depend on it.</summary>
public sealed class MetaAudioInfoDataProvider
{
    public AudioInfo CurrentData { get; private set; } = AudioInfo.Create();

    /// <summary>Resets <see cref="CurrentData"/> until the device reports again.</summary>
    public void Init() => CurrentData = AudioInfo.Create();

    public void UpdateCurrentData(AudioInfo newData) => CurrentData = newData;
}
