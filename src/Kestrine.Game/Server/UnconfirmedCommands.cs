using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Kestrine.Game.Commands;
using Kestrine.Model.Rpc;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>
/// The session's commands that the server hasn't confirmed yet. They are also saved on the disk, so that the next session can send them if
/// the connection is lost or the game ends. The server runs no command twice.
/// </summary>
sealed class UnconfirmedCommands
{
    readonly string fileName;
    readonly List<ExecuteMorvicAuditReq> commands = [];
    bool isOnDisk;

    public UnconfirmedCommands(RpcServices services)
    {
        var player = $"{services.EndPoint?.host}:{services.EndPoint?.port} {services.Authentication?.Clide}";
        fileName = "unconfirmed-" + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(player)))[..16];
    }

    public void Add(ExecuteMorvicAuditReq command)
    {
        commands.Add(command);
        Save();
    }

    public void Confirm(ExecuteMorvicAuditReq command)
    {
        if (commands.Remove(command) && commands.Count == 0) Forget();
    }

    /// <summary>Drops all commands: the server's own state counts from now on.</summary>
    public void Forget()
    {
        commands.Clear();
        if (isOnDisk) ProtoItemFilePersistence<BatchRequest>.Delete(fileName);
        isOnDisk = false;
    }

    public void Save()
    {
        if (commands.Count == 0) return;
        isOnDisk = true;
        ProtoItemFilePersistence<BatchRequest>.Save(
            fileName, new() { requests = [.. commands.Select(static command => new Request { body = command.ToBytes() })] });
    }

    /// <summary>
    /// Sends the commands that earlier sessions couldn't send. Ends when the server has answered, or the connection is lost again.
    /// </summary>
    public IEnumerator DeliverEarlier(WriteAccessGameService server)
    {
        if (ProtoItemFilePersistence<BatchRequest>.Load(fileName) is not { } earlier) yield break;
        isOnDisk = true;

        LateCommand[] late;
        try
        {
            late = [.. earlier.requests.Select(static request =>
                new LateCommand(ProtoItem.FromBytes<ExecuteMorvicAuditReq>(request.body ?? [], Config.Root)))];
        }
        catch (Exception e)
        {
            Logger.WarnCh("comms", "What the server hasn't heard of can't be read", e);
            Forget();
            yield break;
        }

        Logger.InfoCh("comms", "Commands that the server hadn't confirmed:", late.Length);
        foreach (var command in late) server.Queue(command);
        while (late.Any(static command => command.IsExecuting)) yield return null;

        // Commands without an answer are kept with those of this session, so that the next session sends them.
        commands.AddRange(late.Where(static command => !command.IsSettled).Select(static command => command.Request));
        if (commands.Count == 0) Forget();
    }

    /// <summary>
    /// A command of an earlier session, which is sent on its own. In a batch, a command that the server already knows would keep the
    /// following ones from being run.
    /// </summary>
    sealed class LateCommand(ExecuteMorvicAuditReq command) : AbstractAuditCommand<EmptyReq>
    {
        public ExecuteMorvicAuditReq Request => command;
        public override int RpcTypeCode => (int)RpcType.ExecuteAudit;
        public override FlushMode FlushMode => FlushMode.Immediate;
        /// <summary>Whether the server has answered. Negative error codes are the device's own.</summary>
        public bool IsSettled => WasSuccess || Error is { code: >= 0 };

        public override ProtoItem GetRequestBody() => command;
        protected override void PopulateRequest(EmptyReq request) { }

        /// <summary>Only logs the error: the server already knew the command, or the player has continued on another device.</summary>
        protected override void HandleError(RpcError error) =>
            Logger.InfoCh("comms", command.audit?.GetType().Name, "isn't taken any more:", error.code, error.message);
    }
}
