import { spawn } from 'node:child_process'
import { buildApp, installModules, root } from './steps.js'

await installModules()
await buildApp()

const school = spawn(process.execPath, ['--import', 'tsx', 'school/main.ts'], { cwd: root, stdio: 'inherit' })
school.on('exit', code => process.exit(code ?? 0))

// A terminal interrupts the school as well; whoever ends only this process must not leave it behind.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => school.kill(signal))
