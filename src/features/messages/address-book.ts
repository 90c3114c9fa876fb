import type { Id } from '@/common/types'
import { classNameOf } from '@/common/utils/class-name'

export interface AddressPerson {
  userName?: string
  /** Whoever has none can be neither called nor written to. */
  telephone?: string
  userId?: Id
}

/** A part of the book as the service sends it, with who one is for the people in it. */
export interface AddressSection {
  gradeName?: string
  className?: string
  teacherList?: AddressPerson[]
  studentList?: AddressPerson[]
  userId?: Id
  userName?: string
  cid?: Id
}

interface Book {
  teachers: AddressSection[]
  /** Of the whole school. */
  students: AddressPerson[]
  classes: AddressSection[]
  /** One entry for each child of one's own, with its teachers and classmates. */
  children: AddressSection[]
}

export interface BookSection {
  key: string
  title: string
  people: AddressPerson[]
  own: AddressSection
  /** Classmates are only written to. */
  callable: boolean
}

/** What stands under one heading: the sections of a child, or of the school without any. */
interface BookPart {
  heading?: string
  sections: BookSection[]
}

/** In the order in which the book shows them; nobody opens a section to find it empty. */
export function partsOf({ teachers, students, classes, children }: Book): BookPart[] {
  const school: BookSection[] = [
    ...teachers.map((own, index) => section(`teachers ${index}`, '全校教师', own.teacherList, own)),
    section('students', '全校学生', students),
    ...classes.map((own, index) =>
      section(`class ${index}`, `${classNameOf(own)} 学生`, own.studentList, own),
    ),
  ]
  const families = children.map((own, index) => ({
    heading: own.userName,
    sections: [
      section(`child ${index} teachers`, `${classNameOf(own)} 老师`, own.teacherList, own),
      {
        ...section(`child ${index} mates`, `${classNameOf(own)} 同学`, own.studentList, own),
        callable: false,
      },
    ],
  }))
  return [{ sections: school }, ...families].map(part => ({
    ...part,
    sections: part.sections.filter(({ people }) => people.length),
  }))
}

/** Only those whose names hold the text, and what they stand in. */
export function search(parts: BookPart[], text: string): BookPart[] {
  return parts
    .map(part => ({
      ...part,
      sections: part.sections
        .map(section => ({
          ...section,
          people: section.people.filter(({ userName }) => userName?.includes(text)),
        }))
        .filter(({ people }) => people.length),
    }))
    .filter(({ sections }) => sections.length)
}

function section(
  key: string,
  title: string,
  people: AddressPerson[] = [],
  own: AddressSection = {},
): BookSection {
  return { key, title, people, own, callable: true }
}
