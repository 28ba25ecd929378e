namespace Kestrine.Game.Sound;

public enum AudioBankLoadResultType { InvalidBank = 0, ErrorLoading = 1, Success = 2 }

/// <summary>How a load of a bank ended. A successful one keeps the bank loaded until its lease is disposed.</summary>
public readonly record struct AudioBankLoadResult(AudioBankLoadResultType Result, string? Error = null, IDisposable? Lease = null)
{
    public bool Success => Result == AudioBankLoadResultType.Success;
}
