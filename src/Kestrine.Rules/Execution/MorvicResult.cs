/*
 * Holds an error code, a message and an exception, where code 0 alone decides success. The
 * CreateFail overloads refuse 0 and fill in a missing message, but the record's own constructor
 * does neither.
 */
namespace Kestrine.Rules.Execution;

/// <summary>
/// The result of a step of a command. Failures are returned, not thrown; their codes are numbers that the server knows, too.
/// </summary>
public readonly record struct MorvicResult(int Error, string? ErrorMessage, Exception? Exception)
{
    /// <summary>
    /// Left at the struct's default, whose Error is 0; any default MorvicResult therefore counts as
    /// a success.
    /// </summary>
    public static readonly MorvicResult SuccessfulResult;

    public bool IsSuccessful => Error == 0;

    public static MorvicResult CreateSuccess() => SuccessfulResult;

    public static MorvicResult CreateFail(int error, string? errorMessage) => CreateFail(error, errorMessage, new Exception(errorMessage));

    public static MorvicResult CreateFail(int error, string? errorMessage, Exception? exception)
    {
        if (error == 0) throw new ArgumentOutOfRangeException(nameof(error), "Failure code can not be 0 / None");
        return new(error, DescribeError(error, errorMessage), exception);
    }

    internal static string DescribeError(int error, string? errorMessage) =>
        string.IsNullOrEmpty(errorMessage) ? $"error code {error} but no message, please add it" : errorMessage;

    /// <summary>
    /// Changes a copy, in which the exception still has its earlier message.
    /// </summary>
    public MorvicResult WithErrorMessage(string? errorMessage) => this with { ErrorMessage = errorMessage };

    public override string ToString() =>
        $"IsSuccessful: {IsSuccessful}, Error: {Error}, ErrorMessage: {ErrorMessage}, Exception: {Exception}";
}
