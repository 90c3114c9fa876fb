import { spawn } from 'node:child_process'
import { installModules, root } from './steps.js'

const system = process.argv[2]
if (!['android', 'ios'].includes(system)) {
  console.error('npm run phone android, or npm run phone ios')
  process.exit(2)
}

await installModules()
const make = spawn(process.execPath, ['--import', 'tsx', 'phone/make.ts', system], {
  cwd: root,
  stdio: 'inherit',
})
make.on('exit', code => process.exit(code ?? 1))
