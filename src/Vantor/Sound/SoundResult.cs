namespace Vantor.Sound;

/// <summary>The result of a request to the sound engine. These names are printed in error messages.</summary>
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
