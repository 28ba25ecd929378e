namespace Kestrine.Rules.Execution;

/// <summary>Finds the command that runs a message, by the message's exact type.</summary>
public sealed class CommandsRegistry
{
    readonly Dictionary<Type, Type> auditToExecuterTypeMap = [], rpcToExecuterTypeMap = [];

    public void Register<TAudit, TExecuter>() where TAudit : MorvicCmdAudit where TExecuter : IAuditCommand<TAudit> =>
        auditToExecuterTypeMap[typeof(TAudit)] = typeof(TExecuter);

    public void Register<TRequest, TResponse, TExecuter>()
        where TRequest : MorvicRpcRequest where TResponse : MorvicRpcResponse where TExecuter : IRpcCommand<TRequest, TResponse> =>
        rpcToExecuterTypeMap[typeof(TRequest)] = typeof(TExecuter);

    public Type? GetAuditCommandType(Type type) => auditToExecuterTypeMap.GetValueOrDefault(type);
    public Type? GetRpcCommandType(Type type) => rpcToExecuterTypeMap.GetValueOrDefault(type);
}

/// <summary>Marks the class that gets a generated RegisterTo method, which registers every command of the assembly.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class CommandListAttribute : Attribute;
