import { prepareTemplate } from './testing-database.ts'

/** Once before all test files, so that they don't each prepare a template at the same time. */
export async function setup() {
  await prepareTemplate()
}
