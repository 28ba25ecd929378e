using Bench;

switch (args)
{
    case ["sound", ..]: SoundBench.Run(garbage: args is [_, "gc"]); break;
    default: Console.WriteLine("Name a benchmark: sound [gc]"); break;
}
