import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'

export const legalDocumentsKey = (clubId: string) => ['club', clubId, 'legal documents']

const readDocuments = (clubId: string) =>
  unwrap(
    backendClient
      .from('clan_legal_documents')
      .select('id, doc_type, content_md, version, is_active, file_url, updated_at')
      .eq('clan_id', clubId),
  )

export type ClubLegalDocument = Awaited<ReturnType<typeof readDocuments>>[number]

export const useLegalDocuments = (clubId: string) =>
  useQuery({ queryKey: legalDocumentsKey(clubId), queryFn: () => readDocuments(clubId) })

type SeenDocument = Pick<ClubLegalDocument, 'id' | 'version'>

const own = ownSaves<SeenDocument>()

interface Wording {
  content_md: string
  file_url: string | null
}

/**
 * Each saving gets a number of its own from the database, and players are asked to accept it. `seen` is the document that
 * was being worded: where somebody else has saved it meanwhile, his text stays.
 */
export async function saveLegalDocument(
  clubId: string,
  docType: ClubLegalDocument['doc_type'],
  wording: Wording,
  seen?: SeenDocument,
) {
  const before = seen && own.latestOf(seen)
  const documents = backendClient.from('clan_legal_documents')
  const [saved] = await unwrap(
    (before
      ? documents.update(wording).eq('id', before.id).eq('version', before.version)
      : documents.upsert(
          { clan_id: clubId, doc_type: docType, ...wording },
          { onConflict: 'clan_id,doc_type', ignoreDuplicates: true },
        )
    ).select('id, version'),
  )
  if (!saved) throw new Refused('Ваш текст ещё не сохранён')
  if (before) own.note(before, saved)
  return saved.version
}

type ShownDocument = Pick<ClubLegalDocument, 'doc_type' | 'content_md'>

/** Stores the standard texts of documents that were never saved. One that somebody saves at this moment stays. */
export const keepShownDocuments = (clubId: string, shown: readonly ShownDocument[]) =>
  unwrap(
    backendClient.from('clan_legal_documents').upsert(
      shown.map((document) => ({ clan_id: clubId, ...document })),
      { onConflict: 'clan_id,doc_type', ignoreDuplicates: true },
    ),
  )
