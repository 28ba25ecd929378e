using Kestrine.Game.Sound;
using Vantor;
using Vantor.Sound;

namespace Kestrine.Game.Tests.Sound;

public class AudioBankLoaderTests : SoundTest
{
    readonly VantorAsset a = new() { id = "a" };
    readonly List<AudioBankLoadResult> results = [];

    [Fact]
    public void A_bank_stays_loaded_as_long_as_it_is_needed()
    {
        Banks.LoadBank(a, results.Add);
        Banks.LoadBank(a, results.Add);
        Assert.True(Banks.IsBankLoaded(a));
        FramesUntil(() => results.Count == 2);
        Assert.All(results, result => Assert.True(result.Success));

        results[0].Lease!.Dispose();
        results[0].Lease!.Dispose();
        Assert.True(Banks.IsBankLoaded(a));
        Banks.UnloadBank(a);
        Assert.False(Banks.IsBankLoaded(a));
        results[1].Lease!.Dispose();
    }

    [Fact]
    public void A_bank_that_is_unloaded_while_it_loads_does_not_stay_loaded()
    {
        Banks.LoadBank(a, results.Add);
        Banks.UnloadBank(a);
        Banks.LoadBank(a, results.Add);
        Banks.UnloadBank(a);
        FramesUntil(() => results.Count == 2);
        Assert.All(results, result => Assert.True(result.Success));
        Assert.False(Banks.IsBankLoaded(a));
    }

    [Fact]
    public void A_bank_continues_to_load_when_the_requesting_routine_is_stopped()
    {
        var asking = Routine.Start(Banks.LoadBankCoroutine(a, results.Add));
        Assert.True(Banks.IsBankLoading(a));
        asking!.Stop();
        FramesUntil(() => !Banks.IsBankLoading(a));
        Assert.True(Assert.Single(results).Success);
    }

    [Fact]
    public void Every_failed_load_is_reported_and_can_be_repeated()
    {
        var missing = new VantorAsset { id = "missing" };
        Banks.LoadBank(null, results.Add);
        Assert.Equal(new(AudioBankLoadResultType.InvalidBank, "Null Bank"), results[0]);
        Banks.LoadBank(missing, results.Add);
        FramesUntil(() => results.Count == 2);
        Assert.Equal(new(AudioBankLoadResultType.ErrorLoading, "SoundBank \"missing\" can't be loaded"), results[1]);
        Assert.False(Banks.IsBankLoaded(missing));

        var bank = Assets.Load<SoundBank>("a")!;
        Assert.True(Banks.LoadBankImmediately("logo", bank).Success);
        Assert.Equal("Wwise Result:BankAlreadyLoaded", Banks.LoadBankImmediately("again", bank).Error);
        Banks.UnloadImmediatelyLoadedBank("logo");
        Assert.True(Banks.LoadBankImmediately("again", bank).Success);
    }

    [Fact]
    public void Old_leases_do_not_unload_a_bank_that_was_reloaded_for_a_new_configuration()
    {
        Banks.LoadBank(a, results.Add);
        FramesUntil(() => results.Count == 1);
        Banks.LoadBank(new VantorAsset { id = "a" }, results.Add);
        Banks.LoadBank(a, results.Add);
        FramesUntil(() => results.Count == 3);
        Assert.False(results[1].Success);
        Assert.True(results[2].Success);
        results[0].Lease!.Dispose();
        Assert.True(Banks.IsBankLoaded(a));
        results[2].Lease!.Dispose();
        Assert.False(Banks.IsBankLoaded(a));
    }
}
