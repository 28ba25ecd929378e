namespace Vantor.Sound;

/// <summary>How a request to the sound engine ended. Error texts print these names.</summary>
public enum SoundResult
{
    Success,
    Fail,
    UnknownObject,
    UnknownEvent,
    UnknownParameter,
    UnknownBank,
    NotPlaying,
    BankAlreadyLoaded,
}
