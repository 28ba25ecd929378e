namespace Kestrine.Model.Commands;

/// <summary>A player command. It runs on the device at once, and later on the server, too.</summary>
[Family]
public partial class MorvicCmdAudit : TesselItem
{
    [F(3)] public partial DateTime timestamp { get; set; }
    [F(4)] public MorvicCmdHeader? cmdHeader;
}

/// <summary>The device's state when it ran a command. The server compares it with its own state, to notice differences.</summary>
[Family]
public partial class MorvicCmdHeader : TesselItem
{
    [F(3)] public int saveCount;
}

/// <summary>A command that needs the server's answer.</summary>
[Family]
public partial class MorvicRpcRequest : TesselItem
{
    [F(3)] public partial DateTime timestamp { get; set; }
    [F(4)] public MorvicCmdHeader? cmdHeader;
}

[Family]
public partial class MorvicRpcResponse : TesselItem
{
    [F(3)] public MorvicCmdHeader? cmdHeader;
}

[Family]
public partial class StartSessionRequest : TesselItem
{
    [F(3)] public partial DateTime timestamp { get; set; }
    [F(4)] public string clide;
    [F(5)] public PlayerMorvicDataTO? morvicData;
}
