// Loaded first into a program that isn't ours: it ends with whoever has started it, also when that one is killed.
const parent = process.ppid
setInterval(() => process.ppid !== parent && process.kill(process.pid), 500).unref()
