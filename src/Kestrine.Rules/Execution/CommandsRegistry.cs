namespace Kestrine.Rules.Execution;

/// <summary>Which command runs which message. Found by the message's exact type.</summary>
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

/// <summary>The class gets a RegisterTo, which registers every command of its assembly.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class CommandListAttribute : Attribute;
