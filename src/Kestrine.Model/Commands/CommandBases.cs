namespace Kestrine.Model.Commands;

[Family]
public partial class MorvicCmdAudit : TesselItem
{
    [F(3)] public partial DateTime timestamp { get; set; }
    [F(4)] public MorvicCmdHeader? cmdHeader;
}

[Family]
public partial class MorvicCmdHeader : TesselItem
{
    [F(3)] public int saveCount;
}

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
