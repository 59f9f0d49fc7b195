import { readFileSync, writeFileSync } from 'node:fs'

// The site reads this to know which installers there are.
const { version } = JSON.parse(readFileSync('package.json', 'utf8'))
writeFileSync('installers/latest.json', JSON.stringify({ version, date: new Date().toISOString() }))
