namespace Kestrine.Game.Sound;

public enum AudioBankLoadResultType { InvalidBank = 0, ErrorLoading = 1, Success = 2 }

/// <summary>The result of loading a sound bank. After a success, the bank stays loaded until the lease is disposed.</summary>
public readonly record struct AudioBankLoadResult(AudioBankLoadResultType Result, string? Error = null, IDisposable? Lease = null)
{
    public bool Success => Result == AudioBankLoadResultType.Success;
}
