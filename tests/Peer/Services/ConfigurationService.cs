using System.Security.Cryptography;
using System.Text;
using Kestrine.Model.RemoteConfiguration;
using Vantor;

namespace Kestrine.Peer;

/// <summary>
/// Tells clients the server's version of each database, and lets them download it, as a whole or as a patch. Patches are files in the data
/// folder's "patches". Each is named after its database and the checksum of the bytes that it changes.
/// </summary>
public sealed class ConfigurationService : BatchService
{
    public ConfigurationService(PeerHost host) : base(host)
    {
        host.Web.Add("config/", (context, name) =>
        {
            if (FindBytes(name) is { } bytes) host.Web.SendFile(context, bytes);
            else Web.SendNothing(context);
        });
        host.Web.AddFolder("patches/", Path.Combine(host.DataFolder, "patches"));
    }

    public override string Name => "cmsservice";

    protected override ProtoItem? Answer(Call call, int type, byte[] body) => (CMSType)type switch
    {
        CMSType.GetCMSMetaInfo => Compare(ProtoItem.FromBytes<GetCMSMetaInfoReq>(body), call),
        CMSType.GetABTests => new GetABTestsResp { abTests = ReadTests(), userAllocations = ReadAllocations(call), newUser = true },
        CMSType.AllocateABTests => Allocate(ProtoItem.FromBytes<AllocateABTestAudit>(body), call),
        _ => null,
    };

    GetCMSMetaInfoResp Compare(GetCMSMetaInfoReq request, Call call) => new()
    {
        serverCmsMetaInfos = [.. request.clientCmsMetaInfos.Select(Describe).OfType<CMSMetaInfo>()],
        abTestUserAllocation = ReadAllocations(call),
    };

    CMSMetaInfo? Describe(CMSMetaInfo theirs)
    {
        if (Config.AllCmsServiceSyncedConfigHandles.FirstOrDefault(handle => handle.Name == theirs.type) is not { } ours) return null;
        var patch = $"{theirs.type}.{theirs.checksum}";
        return new()
        {
            type = ours.Name, version = ours.Version, checksum = ours.Checksum ?? "", contentUrl = $"{Host.Web.Address}config/{ours.Name}",
            patchUrl = File.Exists(PatchPath(patch)) ? $"{Host.Web.Address}patches/{patch}" : "",
        };
    }

    static byte[]? FindBytes(string name) =>
        Config.AllCmsServiceSyncedConfigHandles.FirstOrDefault(handle => handle.Name == name)?.DataBytes();

    string PatchPath(string name) => Path.Combine(Host.DataFolder, "patches", Path.GetFileName(name));

    ABTest[] ReadTests() =>
        SafeFile.Read(Path.Combine(Host.DataFolder, "abtests"), static bytes => ProtoItem.FromBytes<GetABTestsResp>(bytes))?.abTests ?? [];

    ABTestUserAllocation[] ReadAllocations(Call call) => call.Player == null ? []
        : SafeFile.Read(AllocationPath(call), static bytes => ProtoItem.FromBytes<AbTestUserAllocations>(bytes))?.allocations ?? [];

    ProtoItem? Allocate(AllocateABTestAudit audit, Call call)
    {
        call.RequirePlayer();
        SafeFile.Write(AllocationPath(call), new AbTestUserAllocations { allocations = audit.allocation }.ToBytes());
        return null;
    }

    string AllocationPath(Call call) => Path.Combine(
        Host.DataFolder, "allocations", Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(call.Player!)))[..32]);
}
