/** The pictures that a class has handed in. */
export interface PicClass {
  className: string
  commit: { userName: string; files: string[] }[]
}

export interface PicGradeGroup {
  /** The first three letters of its classes' names. */
  grade: string
  gradelist: PicClass[]
}

export function groupByGrade(classes: readonly PicClass[]): PicGradeGroup[] {
  const groups = new Map<string, PicClass[]>()
  for (const one of classes) {
    const grade = one.className.slice(0, 3)
    groups.set(grade, [...(groups.get(grade) ?? []), one])
  }
  return [...groups].map(([grade, gradelist]) => ({ grade, gradelist }))
}

/** Keeps those whose name holds the text, and the classes and grades that they are in. */
export function searchPictures(groups: readonly PicGradeGroup[], text: string): PicGradeGroup[] {
  return groups.flatMap(({ grade, gradelist }) => {
    const found = gradelist.flatMap(one => {
      const commit = one.commit.filter(({ userName }) => userName.includes(text))
      return commit.length ? [{ ...one, commit }] : []
    })
    return found.length ? [{ grade, gradelist: found }] : []
  })
}
