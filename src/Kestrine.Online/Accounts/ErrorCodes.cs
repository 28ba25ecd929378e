namespace Kestrine.Online.Accounts;

/// <summary>Codes of login errors for the log.</summary>
public static class ErrorCodes
{
    public const int AuthProviderNotPresentForConflict = 70104, AuthNotLoggedInForConflict = 70105, TokenDecodeFailure = 70108,
        NotInitialised = 70109, FBLoginFailed = 70110;
}
