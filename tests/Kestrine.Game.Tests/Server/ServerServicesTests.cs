using Kestrine.Game.Server;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Server;

public sealed class ServerServicesTests
{
    /// <summary>Some screens stay open for a moment after the session has ended, and may still send commands.</summary>
    [Fact]
    public void A_command_queued_without_a_session_is_ignored() =>
        new ServerServices(new("127.0.0.1", 8000)).Queue(new(Config.Root) { audit = new SetPlayerName_MorvicAudit(Config.Root) });
}
