/*
 * Turns the answers to one form into a spreadsheet or a zip and replies with the string that the
 * attachments' `lend` gives for it. Both paths fetch the term through `book.own`, then walk its
 * groups and the people in each, so table and archive follow the same order. Names and texts are
 * cleaned on the way into cells and paths. Nothing is kept between calls.
 */
import { zipSync } from 'fflate'
import writeTable, { type Row } from 'write-excel-file/node'
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { TermBook } from './book'
import { answerTexts, takesFiles } from './encoding'
import type { Question, Term, TermRecipient } from './term'

const tableType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/** A form's answers as a table, and the files in them as an archive. */
export class FormExports {
  constructor(
    private readonly office: Office,
    private readonly book: TermBook,
  ) {}

  async #table(call: Call): Promise<string> {
    const term = this.book.own(call.fields.number('termId'), call.identity)
    const groups = new Map(this.book.groupsOf(term).map(({ id, className }) => [id, className]))
    const head = ['班级', '姓名', '状态', '提交时间', ...term.contents.map(headOf)]
    // People who have not answered get a row too: their state reads 未提交, and the time and answers
    // stay empty.
    const rows = [...groups.keys()].flatMap(id =>
      this.book
        .inGroup(term, id)
        .map(one => [
          groups.get(id)!,
          one.userName,
          stateOf(one),
          one.commit?.createTime ?? '',
          ...term.contents.map(question => this.#cell(term, one, question)),
        ]),
    )
    // Typed as text, an answer such as 0130 keeps its leading zero. Wrapping lets the line breaks
    // show that `#cell` puts between several answers.
    const texts: Row[] = rows.map(row =>
      row.map(text => ({ type: String, value: readable(text), wrap: true })),
    )
    // The first four columns have widths of their own; from index 4 on, where the questions begin,
    // the lookup finds nothing and 28 applies.
    const table = writeTable(
      [head.map(value => ({ value: readable(value), fontWeight: 'bold', wrap: true })), ...texts],
      {
        sheet: '答卷',
        stickyRowsCount: 1,
        columns: head.map((_, index) => ({ width: [14, 10, 8, 20][index] ?? 28 })),
      },
    )
    return this.#lend(call, `${fileName(term.name)}.xlsx`, tableType, await table.toBuffer())
  }

  /** Files go by their names. */
  #cell(term: Term, { commit }: TermRecipient, question: Question): string {
    // Matched by question number and not by position, so a commit that lacks an answer leaves that
    // cell empty and shifts no other.
    const answer = commit?.contents.find(({ number }) => number === question.number)
    if (!answer) return ''
    const texts = takesFiles(question)
      ? this.office.attachments.items(this.book.filesIn(term, [answer])).map(file => file.fileName)
      : answerTexts(question, answer.value)
    return texts.join('\n')
  }

  /** A folder for each person, in one for each class. */
  #archive(call: Call): string {
    const term = this.book.own(call.fields.number('termId'), call.identity)
    const files: Record<string, Uint8Array> = {}
    for (const { id, className } of this.book.groupsOf(term)) {
      for (const { id: person, userName, commit } of this.book.inGroup(term, id)) {
        // The index runs on through all of a person's files, so two with the same name get
        // different paths. A file that can't be found leaves a gap: with the second of three gone,
        // the names begin with 1 and 3. The person's id in the folder separates namesakes.
        this.book.filesIn(term, commit?.contents ?? []).forEach((fileId, index) => {
          const file = this.office.attachments.file(fileId)
          const folder = `${fileName(className)}/${fileName(userName)}-${person}`
          if (file) files[`${folder}/${index + 1}-${fileName(file.name)}`] = file.bytes
        })
      }
    }
    if (!Object.keys(files).length) refuse('还没有人提交文件')
    // Pictures and videos are small already.
    return this.#lend(
      call,
      `${fileName(term.name)}.zip`,
      'application/zip',
      Buffer.from(zipSync(files, { level: 0 })),
    )
  }

  #lend({ account }: Call, name: string, type: string, bytes: Buffer): string {
    return this.office.attachments.lend(account, { name, type, bytes })
  }

  readonly operations: Operations = {
    'api-infoGather/commit/exportExcelUrl': call => this.#table(call),
    'api-infoGather/commit/exportZipUrl': call => this.#archive(call),
  }
}

function headOf({ number, title }: Question): string {
  return `${number}.${title}`
}

function stateOf({ commit }: TermRecipient): string {
  // The status is the index into the pair: 0 reads 已提交 and 1 reads 已驳回.
  return commit ? ['已提交', '已驳回'][commit.status] : '未提交'
}

/** Tables can't hold what no key of a phone writes, but what some texts carry when they are pasted. */
function readable(text: string): string {
  // eslint-disable-next-line no-control-regex
  return text.replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g, '')
}

/** Names come from people: none may lead into another folder. */
function fileName(text: string): string {
  // Separators go first and the ends are trimmed after, because a replaced slash may leave a space
  // there: `../x` becomes `.. x` and then `x`. A name of which nothing remains, such as `../`,
  // turns into 未命名.
  return (
    text
      .replace(/[\\/:*?"<>|\s]+/g, ' ')
      .replace(/^[. ]+|[. ]+$/g, '')
      .slice(0, 80) || '未命名'
  )
}
