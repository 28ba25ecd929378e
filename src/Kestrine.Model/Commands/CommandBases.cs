namespace Kestrine.Model.Commands;

/// <summary>A player command. The device runs it at once, the server again.</summary>
[Family]
public partial class MorvicCmdAudit : TesselItem
{
    [F(3)] public partial DateTime timestamp { get; set; }
    [F(4)] public MorvicCmdHeader? cmdHeader;
}

/// <summary>What the device held when a command ran, so that the server notices a difference.</summary>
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
