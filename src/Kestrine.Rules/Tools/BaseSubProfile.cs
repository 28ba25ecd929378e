namespace Kestrine.Rules.Tools;

public interface IBaseSubProfile
{
    void EnsureDataExists();
}

/// <summary>A part of the profile with a record of its own, which is created when it is first used.</summary>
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
