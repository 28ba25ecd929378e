/*
 * Holds the log channel and the numbered error codes with which gateway failures are logged.
 */
using Quillon.Base.Logging.Channels;

namespace Kestrine.Online.Gateway;

public static class LogChannel
{
    public static readonly Channel Comms = new("comms");
}

public static class ErrorCodes
{
    public static readonly ErrorCode UnhandledException = new(70200, "UnhandledException");
    public static readonly ErrorCode MaxMessageSize = new(70202, "MaxMessageSize");
    public static readonly ErrorCode GatewayError = new(70203, "GatewayError");
    public static readonly ErrorCode ErrorTokenReceived = new(70204, "ErrorTokenReceived");
    public static readonly ErrorCode UnexpectedTokenReceived = new(70205, "UnexpectedTokenReceived");
    /// <summary>
    /// Logged when the validation of a server's certificate reports any policy error; the handshake
    /// is then refused and the connection marked as untrusted.
    /// </summary>
    public static readonly ErrorCode SslError = new(70206, "SslError");
}
