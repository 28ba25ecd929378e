/*
 * Carries the outcome of generating a response: CreateResponse pairs code 0 with a response, while
 * CreateFail demands another code. CreateTo and CreateFromTO pass on only the code and the
 * response, so the message and the exception don't survive the trip.
 */
namespace Kestrine.Rules.Execution;

/// <summary>The server's response to a command, or the reason why there is none.</summary>
public sealed record MorvicResponseResult(int Error, string? ErrorMessage, MorvicRpcResponse? Response, Exception? Exception)
{
    /// <summary>
    /// Code 0 alone isn't enough, since CreateFromTO accepts a transfer object with neither error
    /// nor response.
    /// </summary>
    public bool IsSuccessful => Error == 0 && Response != null;

    public static MorvicResponseResult CreateResponse(MorvicRpcResponse response) =>
        new(0, null, response ?? throw new ArgumentNullException(nameof(response), "MorvicResponseResult response can not be null"), null);

    public static MorvicResponseResult CreateFail(int error, string? errorMessage, MorvicRpcResponse? response = null)
    {
        if (error == 0) throw new ArgumentOutOfRangeException(nameof(error), "MorvicResponseResult failure code can not be 0 / None");
        var message = MorvicResult.DescribeError(error, errorMessage);
        // The exception is created but not thrown, so it has no stack trace yet.
        return new(error, message, response, new Exception(message));
    }

    public MorvicRpcResultTO CreateTo(TesselRoot root) => new(root) { response = Response, error = Error };

    public static MorvicResponseResult CreateFromTO(MorvicRpcResultTO to) => new(to.error, null, to.response, null);

    public override string ToString() =>
        $"Error: {Error}, ErrorMessage: {ErrorMessage}, Response: {Response}, Exception: {Exception}, IsSuccessful: {IsSuccessful}";
}
