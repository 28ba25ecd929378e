namespace Quillon.Hosting.Tests.Storage;

public sealed class EnvironmentPrefsTests
{
    readonly MemoryPrefsStorage memory = new();

    [Fact]
    public void Each_environment_has_its_own_stored_values()
    {
        EnvironmentPrefs.Init(memory);
        EnvironmentPrefs.SetInt("a", 1);
        EnvironmentPrefs.environment = "Prod";
        EnvironmentPrefs.SetInt("a", 2);
        Assert.Equal(["env.Dev.a", "EnvironmentPrefs.environment", "env.Prod.a"], memory.Storage.Keys);

        EnvironmentPrefs.Init(memory);
        Assert.Equal(2, EnvironmentPrefs.GetInt("a", 0));
    }

    [Fact]
    public void Numbers_with_64_bits_can_be_stored()
    {
        EnvironmentPrefs.Init(memory);
        EnvironmentPrefs.SetLong("t", 1_700_000_000_000);
        EnvironmentPrefs.SetString("bad", "abc");
        Assert.Equal(1_700_000_000_000, EnvironmentPrefs.GetLong("t", 0));
        Assert.Equal(7, EnvironmentPrefs.GetLong("bad", 7));
    }
}
