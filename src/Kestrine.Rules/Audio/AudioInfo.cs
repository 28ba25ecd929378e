namespace Kestrine.Rules.Audio;

/// <summary>Where the sound goes and how loud it is.</summary>
public record struct AudioInfo(float Volume, AudioOutputType AudioOutput, string BluetoothOutputName)
{
    public readonly bool IsBluetooth => AudioOutput == AudioOutputType.Bluetooth;

    /// <summary>Nothing is known.</summary>
    public static AudioInfo Create() => new(-1, AudioOutputType.Unknown, "");

    public void Reset() => this = Create();
}

/// <summary>What the device said last, for the rules that ask about it.</summary>
public sealed class MetaAudioInfoDataProvider
{
    public AudioInfo CurrentData { get; private set; } = AudioInfo.Create();

    /// <summary>Forgets it.</summary>
    public void Init() => CurrentData = AudioInfo.Create();

    public void UpdateCurrentData(AudioInfo newData) => CurrentData = newData;
}
