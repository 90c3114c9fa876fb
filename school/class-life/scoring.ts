import type { Office } from '../office/office'
import type { Operations } from '../office/operation'
import type { ClassLifeRecords } from '../records/class-life'
import { seedScores } from './first-scores'
import { firstTypes } from './first-types'

/** Teachers praise and remind, children and groups. */
export class Scoring {
  constructor(
    office: Office,
    private readonly records: ClassLifeRecords,
  ) {
    records.types.push(...firstTypes(() => office.nextId()))
    seedScores(records, office)
  }

  readonly operations: Operations = {
    /** The school's first, then the own ones in the order in which they were made. */
    'api-classroom/getAssessment': ({ fields, identity }) =>
      this.records.types.filter(
        ({ assessmentType, createBy }) =>
          assessmentType === fields.number('assessmentType') &&
          (createBy === undefined || createBy === identity.id),
      ),
  }
}
