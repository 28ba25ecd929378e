namespace Kestrine.Rules.Tools;

public interface IBaseSubProfile
{
    void EnsureDataExists();
}

/// <summary>One topic's record in the profile. It is created empty when it is first used.</summary>
public abstract class BaseSubProfile<T>(MyProfileTO profileTO) : IBaseSubProfile where T : BaseSubProfileTO
{
    T? data;

    public T Data => data ??= profileTO.subProfileTOs.OfType<T>().FirstOrDefault() ?? Create();

    public void EnsureDataExists() => _ = Data;

    protected abstract T CreateInitialData(TesselRoot root);

    T Create()
    {
        var created = CreateInitialData(profileTO.Root)
            ?? throw new InvalidOperationException("CreateInitialData() returned null, for " + GetType().Name);
        profileTO.subProfileTOs.Add(created);
        return created;
    }
}
