// Written by backend/server/generate-types.ts from the database's schema. Do not edit.

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[]

export type Database = {
  public: {
    Tables: {
      blind_levels: {
        Row: {
          id: string
          tournament_id: string
          level: number
          small_blind: number
          big_blind: number
          ante: number
          duration: number | null
          is_break: boolean
          created_at: string
        }
        Insert: {
          id?: string
          tournament_id: string
          level: number
          small_blind?: number
          big_blind?: number
          ante?: number
          duration?: number | null
          is_break?: boolean
          created_at?: string
        }
        Update: {
          id?: string
          tournament_id?: string
          level?: number
          small_blind?: number
          big_blind?: number
          ante?: number
          duration?: number | null
          is_break?: boolean
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'blind_levels_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'blind_levels_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      blind_structure_templates: {
        Row: {
          id: string
          clan_id: string | null
          name: string
          description: string | null
          levels: Json
          is_default: boolean
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          clan_id?: string | null
          name: string
          description?: string | null
          levels?: Json
          is_default?: boolean
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          clan_id?: string | null
          name?: string
          description?: string | null
          levels?: Json
          is_default?: boolean
          created_at?: string
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'blind_structure_templates_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      clan_invitations: {
        Row: {
          id: string
          clan_id: string
          player_id: string
          status: 'pending' | 'accepted' | 'declined' | 'expired'
          created_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          player_id: string
          status?: 'pending' | 'accepted' | 'declined' | 'expired'
          created_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          player_id?: string
          status?: 'pending' | 'accepted' | 'declined' | 'expired'
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'clan_invitations_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'clan_invitations_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'clan_invitations_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      clan_legal_documents: {
        Row: {
          id: string
          clan_id: string
          doc_type: 'privacy_policy' | 'offer_agreement'
          content_md: string | null
          version: number
          is_active: boolean
          file_url: string | null
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          doc_type: 'privacy_policy' | 'offer_agreement'
          content_md?: string | null
          version?: number
          is_active?: boolean
          file_url?: string | null
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          doc_type?: 'privacy_policy' | 'offer_agreement'
          content_md?: string | null
          version?: number
          is_active?: boolean
          file_url?: string | null
          created_at?: string
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'clan_legal_documents_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      clan_members: {
        Row: {
          id: string
          clan_id: string
          player_id: string
          role: 'owner' | 'admin' | 'vovivudu' | 'member' | null
          hierarchy_role: 'don' | 'consigliere' | 'underboss' | 'capo' | 'soldier' | 'associate' | 'owner' | 'admin' | 'vovivudu' | 'member' | null
          status: 'active' | 'inactive'
          shares_contacts: boolean
          is_own: boolean
          joined_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          player_id: string
          role?: 'owner' | 'admin' | 'vovivudu' | 'member' | null
          hierarchy_role?: 'don' | 'consigliere' | 'underboss' | 'capo' | 'soldier' | 'associate' | 'owner' | 'admin' | 'vovivudu' | 'member' | null
          status?: 'active' | 'inactive'
          shares_contacts?: boolean
          is_own?: boolean
          joined_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          player_id?: string
          role?: 'owner' | 'admin' | 'vovivudu' | 'member' | null
          hierarchy_role?: 'don' | 'consigliere' | 'underboss' | 'capo' | 'soldier' | 'associate' | 'owner' | 'admin' | 'vovivudu' | 'member' | null
          status?: 'active' | 'inactive'
          shares_contacts?: boolean
          is_own?: boolean
          joined_at?: string
        }
        Relationships: [
          { foreignKeyName: 'clan_members_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'clan_members_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'clan_members_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      clan_secrets: {
        Row: {
          clan_id: string
          telegram_bot_token: string | null
          telegram_channel_id: string | null
          updated_at: string
        }
        Insert: {
          clan_id: string
          telegram_bot_token?: string | null
          telegram_channel_id?: string | null
          updated_at?: string
        }
        Update: {
          clan_id?: string
          telegram_bot_token?: string | null
          telegram_channel_id?: string | null
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'clan_secrets_clan_id_fkey'; columns: ['clan_id']; isOneToOne: true; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      clan_seo: {
        Row: {
          id: string
          clan_id: string
          meta_title: string | null
          meta_description: string | null
          meta_keywords: string | null
          og_title: string | null
          og_description: string | null
          og_image: string | null
          favicon_url: string | null
          robots_directives: string | null
          schema_markup: Json | null
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          meta_title?: string | null
          meta_description?: string | null
          meta_keywords?: string | null
          og_title?: string | null
          og_description?: string | null
          og_image?: string | null
          favicon_url?: string | null
          robots_directives?: string | null
          schema_markup?: Json | null
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          meta_title?: string | null
          meta_description?: string | null
          meta_keywords?: string | null
          og_title?: string | null
          og_description?: string | null
          og_image?: string | null
          favicon_url?: string | null
          robots_directives?: string | null
          schema_markup?: Json | null
          created_at?: string
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'clan_seo_clan_id_fkey'; columns: ['clan_id']; isOneToOne: true; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      clans: {
        Row: {
          id: string
          name: string
          description: string | null
          don_player_id: string | null
          owner_id: string | null
          emblem_id: number
          seal_id: number
          total_rating: number | null
          logo_url: string | null
          primary_color: string | null
          secondary_color: string | null
          is_public: boolean
          subdomain: string | null
          custom_domain: string | null
          custom_domain_verified: boolean
          mini_app_url: string | null
          mini_app_enabled: boolean
          auto_post_registrations: boolean
          auto_post_results: boolean
          require_legal_consent: boolean
          created_at: string
          updated_at: string
          city: string | null
          latitude: number | null
          longitude: number | null
          has_chosen_visibility: boolean
          is_barred: boolean
          has_played?: boolean | null
        }
        Insert: {
          id?: string
          name: string
          description?: string | null
          don_player_id?: string | null
          owner_id?: string | null
          emblem_id?: number
          seal_id?: number
          total_rating?: number | null
          logo_url?: string | null
          primary_color?: string | null
          secondary_color?: string | null
          is_public?: boolean
          subdomain?: string | null
          custom_domain?: string | null
          custom_domain_verified?: boolean
          mini_app_url?: string | null
          mini_app_enabled?: boolean
          auto_post_registrations?: boolean
          auto_post_results?: boolean
          require_legal_consent?: boolean
          created_at?: string
          updated_at?: string
          city?: string | null
          latitude?: number | null
          longitude?: number | null
          has_chosen_visibility?: boolean
          is_barred?: boolean
        }
        Update: {
          id?: string
          name?: string
          description?: string | null
          don_player_id?: string | null
          owner_id?: string | null
          emblem_id?: number
          seal_id?: number
          total_rating?: number | null
          logo_url?: string | null
          primary_color?: string | null
          secondary_color?: string | null
          is_public?: boolean
          subdomain?: string | null
          custom_domain?: string | null
          custom_domain_verified?: boolean
          mini_app_url?: string | null
          mini_app_enabled?: boolean
          auto_post_registrations?: boolean
          auto_post_results?: boolean
          require_legal_consent?: boolean
          created_at?: string
          updated_at?: string
          city?: string | null
          latitude?: number | null
          longitude?: number | null
          has_chosen_visibility?: boolean
          is_barred?: boolean
        }
        Relationships: [
          { foreignKeyName: 'clans_don_player_id_fkey'; columns: ['don_player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'clans_don_player_id_fkey'; columns: ['don_player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      club_contacts: {
        Row: {
          clan_id: string
          player_id: string
          email: string | null
          phone: string | null
          telegram: string | null
          telegram_username: string | null
        }
        Insert: {
          clan_id: string
          player_id: string
          email?: string | null
          phone?: string | null
          telegram?: string | null
          telegram_username?: string | null
        }
        Update: {
          clan_id?: string
          player_id?: string
          email?: string | null
          phone?: string | null
          telegram?: string | null
          telegram_username?: string | null
        }
        Relationships: [
          { foreignKeyName: 'club_contacts_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_contacts_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_contacts_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      club_content: {
        Row: {
          id: string
          clan_id: string
          content_type: string
          content_key: string
          title: string | null
          content_value: string | null
          sort_order: number
          is_active: boolean
          meta_data: Json | null
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          content_type: string
          content_key: string
          title?: string | null
          content_value?: string | null
          sort_order?: number
          is_active?: boolean
          meta_data?: Json | null
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          content_type?: string
          content_key?: string
          title?: string | null
          content_value?: string | null
          sort_order?: number
          is_active?: boolean
          meta_data?: Json | null
          created_at?: string
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'club_content_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      club_failed_posts: {
        Row: {
          tournament_id: string
          kind: 'registrations' | 'results'
          clan_id: string
          reason: string
          failed_at: string
          posted: string[]
          again_at: string | null
        }
        Insert: {
          tournament_id: string
          kind: 'registrations' | 'results'
          clan_id: string
          reason: string
          failed_at?: string
          posted?: string[]
          again_at?: string | null
        }
        Update: {
          tournament_id?: string
          kind?: 'registrations' | 'results'
          clan_id?: string
          reason?: string
          failed_at?: string
          posted?: string[]
          again_at?: string | null
        }
        Relationships: [
          { foreignKeyName: 'club_failed_posts_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_failed_posts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_failed_posts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      club_pushes: {
        Row: {
          clan_id: string
          tells_head: boolean
          reentry_request: boolean
          addon_request: boolean
          new_registration: boolean
          tournament_published: boolean
          tournament_reminder: boolean
          reminder_minutes: number
          table_balance_needed: boolean
          player_eliminated: boolean
          tells_players: boolean
          tournament_new: boolean
          tournament_new_title: string | null
          tournament_new_body: string | null
          tournament_gameday: boolean
          tournament_gameday_title: string | null
          tournament_gameday_body: string | null
          tournament_results: boolean
          tournament_results_title: string | null
          tournament_results_body: string | null
          rating_change: boolean
          rating_change_title: string | null
          rating_change_body: string | null
        }
        Insert: {
          clan_id: string
          tells_head?: boolean
          reentry_request?: boolean
          addon_request?: boolean
          new_registration?: boolean
          tournament_published?: boolean
          tournament_reminder?: boolean
          reminder_minutes?: number
          table_balance_needed?: boolean
          player_eliminated?: boolean
          tells_players?: boolean
          tournament_new?: boolean
          tournament_new_title?: string | null
          tournament_new_body?: string | null
          tournament_gameday?: boolean
          tournament_gameday_title?: string | null
          tournament_gameday_body?: string | null
          tournament_results?: boolean
          tournament_results_title?: string | null
          tournament_results_body?: string | null
          rating_change?: boolean
          rating_change_title?: string | null
          rating_change_body?: string | null
        }
        Update: {
          clan_id?: string
          tells_head?: boolean
          reentry_request?: boolean
          addon_request?: boolean
          new_registration?: boolean
          tournament_published?: boolean
          tournament_reminder?: boolean
          reminder_minutes?: number
          table_balance_needed?: boolean
          player_eliminated?: boolean
          tells_players?: boolean
          tournament_new?: boolean
          tournament_new_title?: string | null
          tournament_new_body?: string | null
          tournament_gameday?: boolean
          tournament_gameday_title?: string | null
          tournament_gameday_body?: string | null
          tournament_results?: boolean
          tournament_results_title?: string | null
          tournament_results_body?: string | null
          rating_change?: boolean
          rating_change_title?: string | null
          rating_change_body?: string | null
        }
        Relationships: [
          { foreignKeyName: 'club_pushes_clan_id_fkey'; columns: ['clan_id']; isOneToOne: true; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      club_ratings: {
        Row: {
          id: string
          clan_id: string
          player_id: string
          elo_rating: number
          base_elo: number | null
          games_played: number
          wins: number
          top3_finishes: number
          games_played_imported: number | null
          wins_imported: number | null
          top3_imported: number | null
          created_at: string
          updated_at: string
          rated_since: string
          played_since: string
          rated_over: string
          played_over: string
        }
        Insert: {
          id?: string
          clan_id: string
          player_id: string
          elo_rating?: number
          base_elo?: number | null
          games_played?: number
          wins?: number
          top3_finishes?: number
          games_played_imported?: number | null
          wins_imported?: number | null
          top3_imported?: number | null
          created_at?: string
          updated_at?: string
          rated_since?: string
          played_since?: string
          rated_over?: string
          played_over?: string
        }
        Update: {
          id?: string
          clan_id?: string
          player_id?: string
          elo_rating?: number
          base_elo?: number | null
          games_played?: number
          wins?: number
          top3_finishes?: number
          games_played_imported?: number | null
          wins_imported?: number | null
          top3_imported?: number | null
          created_at?: string
          updated_at?: string
          rated_since?: string
          played_since?: string
          rated_over?: string
          played_over?: string
        }
        Relationships: [
          { foreignKeyName: 'club_ratings_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_ratings_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_ratings_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      club_staff: {
        Row: {
          id: string
          clan_id: string
          player_id: string
          role: 'owner' | 'admin' | 'vovivudu' | 'member'
          permissions: Json
          is_active: boolean
          accepted_at: string | null
          created_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          player_id: string
          role: 'owner' | 'admin' | 'vovivudu' | 'member'
          permissions?: Json
          is_active?: boolean
          accepted_at?: string | null
          created_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          player_id?: string
          role?: 'owner' | 'admin' | 'vovivudu' | 'member'
          permissions?: Json
          is_active?: boolean
          accepted_at?: string | null
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'club_staff_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_staff_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'club_staff_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      cms_content: {
        Row: {
          id: string
          page_slug: string
          content_key: string
          content_value: string | null
          content_type: 'text' | 'html' | 'image' | 'json'
          is_active: boolean
          meta_data: Json | null
          updated_at: string
          is_sample: boolean
        }
        Insert: {
          id?: string
          page_slug: string
          content_key: string
          content_value?: string | null
          content_type?: 'text' | 'html' | 'image' | 'json'
          is_active?: boolean
          meta_data?: Json | null
          updated_at?: string
          is_sample?: boolean
        }
        Update: {
          id?: string
          page_slug?: string
          content_key?: string
          content_value?: string | null
          content_type?: 'text' | 'html' | 'image' | 'json'
          is_active?: boolean
          meta_data?: Json | null
          updated_at?: string
          is_sample?: boolean
        }
        Relationships: []
      }
      cms_gallery: {
        Row: {
          id: string
          title: string
          description: string | null
          image_url: string
          alt_text: string | null
          category: 'general' | 'tournament' | 'vip' | 'lounge' | 'events'
          display_order: number
          is_featured: boolean
          is_active: boolean
          created_at: string
        }
        Insert: {
          id?: string
          title: string
          description?: string | null
          image_url: string
          alt_text?: string | null
          category?: 'general' | 'tournament' | 'vip' | 'lounge' | 'events'
          display_order?: number
          is_featured?: boolean
          is_active?: boolean
          created_at?: string
        }
        Update: {
          id?: string
          title?: string
          description?: string | null
          image_url?: string
          alt_text?: string | null
          category?: 'general' | 'tournament' | 'vip' | 'lounge' | 'events'
          display_order?: number
          is_featured?: boolean
          is_active?: boolean
          created_at?: string
        }
        Relationships: []
      }
      cms_integration_keys: {
        Row: {
          integration_id: string
          api_keys: Json
        }
        Insert: {
          integration_id: string
          api_keys: Json
        }
        Update: {
          integration_id?: string
          api_keys?: Json
        }
        Relationships: [
          { foreignKeyName: 'cms_integration_keys_integration_id_fkey'; columns: ['integration_id']; isOneToOne: true; referencedRelation: 'cms_integrations'; referencedColumns: ['id'] },
        ]
      }
      cms_integrations: {
        Row: {
          id: string
          integration_name: string
          integration_type: 'bot' | 'payment' | 'notification' | 'webhook' | 'fiscal'
          config: Json
          api_keys: Json
          is_active: boolean
          last_sync: string | null
        }
        Insert: {
          id?: string
          integration_name: string
          integration_type: 'bot' | 'payment' | 'notification' | 'webhook' | 'fiscal'
          config?: Json
          api_keys?: Json
          is_active?: boolean
          last_sync?: string | null
        }
        Update: {
          id?: string
          integration_name?: string
          integration_type?: 'bot' | 'payment' | 'notification' | 'webhook' | 'fiscal'
          config?: Json
          api_keys?: Json
          is_active?: boolean
          last_sync?: string | null
        }
        Relationships: []
      }
      cms_seo: {
        Row: {
          id: string
          page_slug: string
          meta_title: string | null
          meta_description: string | null
          meta_keywords: string | null
          og_title: string | null
          og_description: string | null
          og_image: string | null
          canonical_url: string | null
          robots_meta: 'index, follow' | 'index, nofollow' | 'noindex, follow' | 'noindex, nofollow' | null
          schema_markup: Json | null
          updated_at: string
        }
        Insert: {
          id?: string
          page_slug: string
          meta_title?: string | null
          meta_description?: string | null
          meta_keywords?: string | null
          og_title?: string | null
          og_description?: string | null
          og_image?: string | null
          canonical_url?: string | null
          robots_meta?: 'index, follow' | 'index, nofollow' | 'noindex, follow' | 'noindex, nofollow' | null
          schema_markup?: Json | null
          updated_at?: string
        }
        Update: {
          id?: string
          page_slug?: string
          meta_title?: string | null
          meta_description?: string | null
          meta_keywords?: string | null
          og_title?: string | null
          og_description?: string | null
          og_image?: string | null
          canonical_url?: string | null
          robots_meta?: 'index, follow' | 'index, nofollow' | 'noindex, follow' | 'noindex, nofollow' | null
          schema_markup?: Json | null
          updated_at?: string
        }
        Relationships: []
      }
      cms_settings: {
        Row: {
          id: string
          setting_key: string
          setting_value: string | null
          setting_type: 'text' | 'number' | 'boolean' | 'image' | 'json'
          category: 'general' | 'contact' | 'social' | 'branding' | 'rating_system' | 'rating_profiles' | 'poker' | 'tracking'
          description: string | null
          is_public: boolean
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          setting_key: string
          setting_value?: string | null
          setting_type?: 'text' | 'number' | 'boolean' | 'image' | 'json'
          category?: 'general' | 'contact' | 'social' | 'branding' | 'rating_system' | 'rating_profiles' | 'poker' | 'tracking'
          description?: string | null
          is_public?: boolean
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          setting_key?: string
          setting_value?: string | null
          setting_type?: 'text' | 'number' | 'boolean' | 'image' | 'json'
          category?: 'general' | 'contact' | 'social' | 'branding' | 'rating_system' | 'rating_profiles' | 'poker' | 'tracking'
          description?: string | null
          is_public?: boolean
          created_at?: string
          updated_at?: string
        }
        Relationships: []
      }
      consent_records: {
        Row: {
          id: string
          clan_id: string
          user_id: string
          doc_type: 'privacy_policy' | 'offer_agreement'
          doc_version: number
          document_id: string | null
          user_agent: string | null
          screen_resolution: string | null
          consent_method: string | null
          ip_address: string | null
          accepted_at: string
        }
        Insert: {
          id?: string
          clan_id: string
          user_id: string
          doc_type: 'privacy_policy' | 'offer_agreement'
          doc_version: number
          document_id?: string | null
          user_agent?: string | null
          screen_resolution?: string | null
          consent_method?: string | null
          ip_address?: string | null
          accepted_at?: string
        }
        Update: {
          id?: string
          clan_id?: string
          user_id?: string
          doc_type?: 'privacy_policy' | 'offer_agreement'
          doc_version?: number
          document_id?: string | null
          user_agent?: string | null
          screen_resolution?: string | null
          consent_method?: string | null
          ip_address?: string | null
          accepted_at?: string
        }
        Relationships: [
          { foreignKeyName: 'consent_records_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
          { foreignKeyName: 'consent_records_document_id_fkey'; columns: ['document_id']; isOneToOne: false; referencedRelation: 'clan_legal_documents'; referencedColumns: ['id'] },
        ]
      }
      credit_movements: {
        Row: {
          id: string
          player_id: string
          type: 'credit' | 'debit' | 'win' | 'loss' | 'buyin' | 'cashout'
          amount: number
          balance_before: number
          balance_after: number
          description: string
          created_at: string
        }
        Insert: {
          id?: string
          player_id: string
          type: 'credit' | 'debit' | 'win' | 'loss' | 'buyin' | 'cashout'
          amount: number
          balance_before: number
          balance_after: number
          description: string
          created_at?: string
        }
        Update: {
          id?: string
          player_id?: string
          type?: 'credit' | 'debit' | 'win' | 'loss' | 'buyin' | 'cashout'
          amount?: number
          balance_before?: number
          balance_after?: number
          description?: string
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'credit_movements_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'credit_movements_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      departed_players: {
        Row: {
          id: string
          name: string
        }
        Insert: {
          id: string
          name: string
        }
        Update: {
          id?: string
          name?: string
        }
        Relationships: []
      }
      diamond_transactions: {
        Row: {
          id: string
          wallet_id: string
          player_id: string
          amount: number
          balance_before: number
          balance_after: number
          transaction_type: string
          description: string | null
          created_at: string
          change_key: string | null
        }
        Insert: {
          id?: string
          wallet_id: string
          player_id: string
          amount: number
          balance_before?: number
          balance_after?: number
          transaction_type: string
          description?: string | null
          created_at?: string
          change_key?: string | null
        }
        Update: {
          id?: string
          wallet_id?: string
          player_id?: string
          amount?: number
          balance_before?: number
          balance_after?: number
          transaction_type?: string
          description?: string | null
          created_at?: string
          change_key?: string | null
        }
        Relationships: [
          { foreignKeyName: 'diamond_transactions_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'diamond_transactions_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'diamond_transactions_wallet_id_fkey'; columns: ['wallet_id']; isOneToOne: false; referencedRelation: 'diamond_wallets'; referencedColumns: ['id'] },
        ]
      }
      diamond_wallets: {
        Row: {
          id: string
          player_id: string
          balance: number
          total_purchased: number
          total_spent: number
          total_won: number
        }
        Insert: {
          id?: string
          player_id: string
          balance?: number
          total_purchased?: number
          total_spent?: number
          total_won?: number
        }
        Update: {
          id?: string
          player_id?: string
          balance?: number
          total_purchased?: number
          total_spent?: number
          total_won?: number
        }
        Relationships: [
          { foreignKeyName: 'diamond_wallets_player_id_fkey'; columns: ['player_id']; isOneToOne: true; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'diamond_wallets_player_id_fkey'; columns: ['player_id']; isOneToOne: true; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      fiscal_receipts: {
        Row: {
          id: string
          number: number
          payment_id: string | null
          amount: number
          is_test: boolean
          status: 'pending' | 'sent' | 'fiscal' | 'error'
          problem: string | null
          document: string | null
          link: string | null
          created_at: string
          tried_at: string | null
        }
        Insert: {
          id?: string
          number: number
          payment_id?: string | null
          amount: number
          is_test: boolean
          status?: 'pending' | 'sent' | 'fiscal' | 'error'
          problem?: string | null
          document?: string | null
          link?: string | null
          created_at?: string
          tried_at?: string | null
        }
        Update: {
          id?: string
          number?: number
          payment_id?: string | null
          amount?: number
          is_test?: boolean
          status?: 'pending' | 'sent' | 'fiscal' | 'error'
          problem?: string | null
          document?: string | null
          link?: string | null
          created_at?: string
          tried_at?: string | null
        }
        Relationships: [
          { foreignKeyName: 'fiscal_receipts_payment_id_fkey'; columns: ['payment_id']; isOneToOne: true; referencedRelation: 'diamond_transactions'; referencedColumns: ['id'] },
        ]
      }
      game_results: {
        Row: {
          id: string
          tournament_id: string | null
          player_id: string
          position: number | null
          elo_before: number | null
          elo_after: number | null
          elo_change: number | null
          prize_amount: number | null
          created_at: string
          game_id: string | null
          clan_id: string | null
          left_out: string[]
          counted_at: string | null
        }
        Insert: {
          id?: string
          tournament_id?: string | null
          player_id: string
          position?: number | null
          elo_before?: number | null
          elo_after?: number | null
          elo_change?: number | null
          prize_amount?: number | null
          created_at?: string
          game_id?: string | null
          clan_id?: string | null
          left_out?: string[]
          counted_at?: string | null
        }
        Update: {
          id?: string
          tournament_id?: string | null
          player_id?: string
          position?: number | null
          elo_before?: number | null
          elo_after?: number | null
          elo_change?: number | null
          prize_amount?: number | null
          created_at?: string
          game_id?: string | null
          clan_id?: string | null
          left_out?: string[]
          counted_at?: string | null
        }
        Relationships: [
          { foreignKeyName: 'game_results_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'game_results_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'game_results_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'game_results_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      knockouts: {
        Row: {
          id: string
          tournament_id: string
          eliminator_id: string
          eliminated_id: string
          bounty_rps: number | null
          created_at: string
          reentry: number | null
        }
        Insert: {
          id?: string
          tournament_id: string
          eliminator_id: string
          eliminated_id: string
          bounty_rps?: number | null
          created_at?: string
          reentry?: number | null
        }
        Update: {
          id?: string
          tournament_id?: string
          eliminator_id?: string
          eliminated_id?: string
          bounty_rps?: number | null
          created_at?: string
          reentry?: number | null
        }
        Relationships: [
          { foreignKeyName: 'knockouts_eliminated_id_fkey'; columns: ['eliminated_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'knockouts_eliminated_id_fkey'; columns: ['eliminated_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'knockouts_eliminator_id_fkey'; columns: ['eliminator_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'knockouts_eliminator_id_fkey'; columns: ['eliminator_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'knockouts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'knockouts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      known_bots: {
        Row: {
          token_hash: string
          id: number
          username: string
        }
        Insert: {
          token_hash: string
          id: number
          username: string
        }
        Update: {
          token_hash?: string
          id?: number
          username?: string
        }
        Relationships: []
      }
      live_changes: {
        Row: {
          id: number
          subject: string
          ids: string[] | null
          at: string
          about: string | null
        }
        Insert: {
          id: number
          subject: string
          ids?: string[] | null
          at?: string
          about?: string | null
        }
        Update: {
          id?: number
          subject?: string
          ids?: string[] | null
          at?: string
          about?: string | null
        }
        Relationships: []
      }
      notification_log: {
        Row: {
          id: string
          clan_id: string
          event: string
          title: string
          body: string
          recipients: number
          sent: number
          failed: number
          created_by: string | null
          created_at: string
          waiting: number
        }
        Insert: {
          id?: string
          clan_id: string
          event: string
          title: string
          body: string
          recipients?: number
          sent?: number
          failed?: number
          created_by?: string | null
          created_at?: string
          waiting?: number
        }
        Update: {
          id?: string
          clan_id?: string
          event?: string
          title?: string
          body?: string
          recipients?: number
          sent?: number
          failed?: number
          created_by?: string | null
          created_at?: string
          waiting?: number
        }
        Relationships: [
          { foreignKeyName: 'notification_log_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      online_cancellations: {
        Row: {
          id: string
          player_id: string
          tournament_id: string
          name: string
          buy_in: number
          reason: string | null
          deleted_at: string
        }
        Insert: {
          id?: string
          player_id: string
          tournament_id: string
          name: string
          buy_in: number
          reason?: string | null
          deleted_at?: string
        }
        Update: {
          id?: string
          player_id?: string
          tournament_id?: string
          name?: string
          buy_in?: number
          reason?: string | null
          deleted_at?: string
        }
        Relationships: [
          { foreignKeyName: 'online_cancellations_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_cancellations_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      online_poker_tournament_levels: {
        Row: {
          id: string
          tournament_id: string
          level: number
          small_blind: number
          big_blind: number
          ante: number
          duration: number
          is_break: boolean
        }
        Insert: {
          id?: string
          tournament_id: string
          level: number
          small_blind?: number
          big_blind?: number
          ante?: number
          duration: number
          is_break?: boolean
        }
        Update: {
          id?: string
          tournament_id?: string
          level?: number
          small_blind?: number
          big_blind?: number
          ante?: number
          duration?: number
          is_break?: boolean
        }
        Relationships: [
          { foreignKeyName: 'online_poker_tournament_levels_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'online_poker_tournaments'; referencedColumns: ['id'] },
        ]
      }
      online_poker_tournament_participants: {
        Row: {
          id: string
          tournament_id: string
          player_id: string
          status: 'registered' | 'playing' | 'eliminated' | 'cancelled'
          chips: number
          table_id: string | null
          seat_number: number | null
          rebuys_count: number
          addons_count: number
          knockouts_count: number
          bounty_value: number
          bounty_collected: number
          eliminated_by: string | null
          eliminated_at: string | null
          finish_position: number | null
          prize_amount: number
          registered_at: string
          busted_at: string | null
          busted_in: string | null
          busted_stack: number | null
          rebuy_until: string | null
          was_there: boolean
          called_back_at: string | null
          is_there?: boolean | null
        }
        Insert: {
          id?: string
          tournament_id: string
          player_id: string
          status?: 'registered' | 'playing' | 'eliminated' | 'cancelled'
          chips?: number
          table_id?: string | null
          seat_number?: number | null
          rebuys_count?: number
          addons_count?: number
          knockouts_count?: number
          bounty_value?: number
          bounty_collected?: number
          eliminated_by?: string | null
          eliminated_at?: string | null
          finish_position?: number | null
          prize_amount?: number
          registered_at?: string
          busted_at?: string | null
          busted_in?: string | null
          busted_stack?: number | null
          rebuy_until?: string | null
          was_there?: boolean
          called_back_at?: string | null
        }
        Update: {
          id?: string
          tournament_id?: string
          player_id?: string
          status?: 'registered' | 'playing' | 'eliminated' | 'cancelled'
          chips?: number
          table_id?: string | null
          seat_number?: number | null
          rebuys_count?: number
          addons_count?: number
          knockouts_count?: number
          bounty_value?: number
          bounty_collected?: number
          eliminated_by?: string | null
          eliminated_at?: string | null
          finish_position?: number | null
          prize_amount?: number
          registered_at?: string
          busted_at?: string | null
          busted_in?: string | null
          busted_stack?: number | null
          rebuy_until?: string | null
          was_there?: boolean
          called_back_at?: string | null
        }
        Relationships: [
          { foreignKeyName: 'online_poker_tournament_participants_eliminated_by_fkey'; columns: ['eliminated_by']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_participants_eliminated_by_fkey'; columns: ['eliminated_by']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_participants_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_participants_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_participants_table_id_fkey'; columns: ['table_id']; isOneToOne: false; referencedRelation: 'poker_tables'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_participants_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'online_poker_tournaments'; referencedColumns: ['id'] },
        ]
      }
      online_poker_tournament_payouts: {
        Row: {
          id: string
          tournament_id: string
          position: number
          percentage: number
          amount: number | null
          player_id: string | null
        }
        Insert: {
          id?: string
          tournament_id: string
          position: number
          percentage: number
          amount?: number | null
          player_id?: string | null
        }
        Update: {
          id?: string
          tournament_id?: string
          position?: number
          percentage?: number
          amount?: number | null
          player_id?: string | null
        }
        Relationships: [
          { foreignKeyName: 'online_poker_tournament_payouts_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_payouts_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_poker_tournament_payouts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'online_poker_tournaments'; referencedColumns: ['id'] },
        ]
      }
      online_poker_tournaments: {
        Row: {
          id: string
          name: string
          description: string | null
          tournament_format: 'freezeout' | 'rebuy' | 'addon' | 'knockout' | 'pko' | 'bounty' | 'satellite' | 'turbo'
          status: 'registration' | 'late_registration' | 'starting' | 'running' | 'break' | 'paused' | 'hand_for_hand' | 'final_table' | 'completed' | 'finished' | 'cancelled'
          buy_in: number
          starting_chips: number
          prize_pool: number
          guaranteed_prize_pool: number
          min_players: number
          max_players: number
          players_per_table: number
          level_duration: number
          action_time_seconds: number
          time_bank_initial: number
          time_bank_per_level: number
          break_interval: number
          break_duration: number
          rebuy_enabled: boolean
          rebuy_cost: number
          rebuy_chips: number
          rebuy_end_level: number
          addon_enabled: boolean
          addon_cost: number
          addon_chips: number
          addon_level: number
          late_registration_enabled: boolean
          late_registration_level: number
          tickets_for_top: number
          ticket_value: number
          auto_start: boolean
          current_level: number | null
          small_blind: number | null
          big_blind: number | null
          ante: number | null
          level_end_at: string | null
          registration_start: string | null
          registration_end: string | null
          scheduled_start_at: string | null
          started_at: string | null
          finished_at: string | null
          created_at: string
          updated_at: string
          seconds_left: number | null
          paused_status: string | null
          deals_at: string | null
          is_hand_for_hand: boolean
          hand_round: number
          is_ending: boolean
          paused_at: string | null
          is_entry_closed: boolean
          is_in_money: boolean
          is_tried_out?: boolean | null
          latest_start?: string | null
        }
        Insert: {
          id?: string
          name: string
          description?: string | null
          tournament_format?: 'freezeout' | 'rebuy' | 'addon' | 'knockout' | 'pko' | 'bounty' | 'satellite' | 'turbo'
          status?: 'registration' | 'late_registration' | 'starting' | 'running' | 'break' | 'paused' | 'hand_for_hand' | 'final_table' | 'completed' | 'finished' | 'cancelled'
          buy_in?: number
          starting_chips?: number
          prize_pool?: number
          guaranteed_prize_pool?: number
          min_players?: number
          max_players?: number
          players_per_table?: number
          level_duration?: number
          action_time_seconds?: number
          time_bank_initial?: number
          time_bank_per_level?: number
          break_interval?: number
          break_duration?: number
          rebuy_enabled?: boolean
          rebuy_cost?: number
          rebuy_chips?: number
          rebuy_end_level?: number
          addon_enabled?: boolean
          addon_cost?: number
          addon_chips?: number
          addon_level?: number
          late_registration_enabled?: boolean
          late_registration_level?: number
          tickets_for_top?: number
          ticket_value?: number
          auto_start?: boolean
          current_level?: number | null
          small_blind?: number | null
          big_blind?: number | null
          ante?: number | null
          level_end_at?: string | null
          registration_start?: string | null
          registration_end?: string | null
          scheduled_start_at?: string | null
          started_at?: string | null
          finished_at?: string | null
          created_at?: string
          updated_at?: string
          seconds_left?: number | null
          paused_status?: string | null
          deals_at?: string | null
          is_hand_for_hand?: boolean
          hand_round?: number
          is_ending?: boolean
          paused_at?: string | null
          is_entry_closed?: boolean
          is_in_money?: boolean
        }
        Update: {
          id?: string
          name?: string
          description?: string | null
          tournament_format?: 'freezeout' | 'rebuy' | 'addon' | 'knockout' | 'pko' | 'bounty' | 'satellite' | 'turbo'
          status?: 'registration' | 'late_registration' | 'starting' | 'running' | 'break' | 'paused' | 'hand_for_hand' | 'final_table' | 'completed' | 'finished' | 'cancelled'
          buy_in?: number
          starting_chips?: number
          prize_pool?: number
          guaranteed_prize_pool?: number
          min_players?: number
          max_players?: number
          players_per_table?: number
          level_duration?: number
          action_time_seconds?: number
          time_bank_initial?: number
          time_bank_per_level?: number
          break_interval?: number
          break_duration?: number
          rebuy_enabled?: boolean
          rebuy_cost?: number
          rebuy_chips?: number
          rebuy_end_level?: number
          addon_enabled?: boolean
          addon_cost?: number
          addon_chips?: number
          addon_level?: number
          late_registration_enabled?: boolean
          late_registration_level?: number
          tickets_for_top?: number
          ticket_value?: number
          auto_start?: boolean
          current_level?: number | null
          small_blind?: number | null
          big_blind?: number | null
          ante?: number | null
          level_end_at?: string | null
          registration_start?: string | null
          registration_end?: string | null
          scheduled_start_at?: string | null
          started_at?: string | null
          finished_at?: string | null
          created_at?: string
          updated_at?: string
          seconds_left?: number | null
          paused_status?: string | null
          deals_at?: string | null
          is_hand_for_hand?: boolean
          hand_round?: number
          is_ending?: boolean
          paused_at?: string | null
          is_entry_closed?: boolean
          is_in_money?: boolean
        }
        Relationships: []
      }
      online_seat_orders: {
        Row: {
          id: string
          tournament_id: string
          player_id: string
          kind: 'move' | 'stack' | 'out'
          table_id: string | null
          seat_number: number | null
          operation: 'add' | 'remove' | 'set' | null
          amount: number | null
          created_at: string
        }
        Insert: {
          id?: string
          tournament_id: string
          player_id: string
          kind: 'move' | 'stack' | 'out'
          table_id?: string | null
          seat_number?: number | null
          operation?: 'add' | 'remove' | 'set' | null
          amount?: number | null
          created_at?: string
        }
        Update: {
          id?: string
          tournament_id?: string
          player_id?: string
          kind?: 'move' | 'stack' | 'out'
          table_id?: string | null
          seat_number?: number | null
          operation?: 'add' | 'remove' | 'set' | null
          amount?: number | null
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'online_seat_orders_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_seat_orders_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_seat_orders_table_id_fkey'; columns: ['table_id']; isOneToOne: false; referencedRelation: 'poker_tables'; referencedColumns: ['id'] },
          { foreignKeyName: 'online_seat_orders_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'online_poker_tournaments'; referencedColumns: ['id'] },
        ]
      }
      outbox: {
        Row: {
          id: string
          kind: 'mail' | 'sms' | 'push' | 'telegram'
          recipient: string
          subject: string | null
          body: string
          data: Json
          created_at: string
        }
        Insert: {
          id?: string
          kind: 'mail' | 'sms' | 'push' | 'telegram'
          recipient: string
          subject?: string | null
          body: string
          data?: Json
          created_at?: string
        }
        Update: {
          id?: string
          kind?: 'mail' | 'sms' | 'push' | 'telegram'
          recipient?: string
          subject?: string | null
          body?: string
          data?: Json
          created_at?: string
        }
        Relationships: []
      }
      own_changes: {
        Row: {
          id: number
          subject: string
          ids: string[] | null
          at: string
          about: string | null
        }
        Insert: {
          id: number
          subject: string
          ids?: string[] | null
          at?: string
          about?: string | null
        }
        Update: {
          id?: number
          subject?: string
          ids?: string[] | null
          at?: string
          about?: string | null
        }
        Relationships: []
      }
      phone_codes: {
        Row: {
          phone: string
          code_hash: string
          tries: number
          sent_at: string
          is_held: boolean
          proof: string | null
        }
        Insert: {
          phone: string
          code_hash: string
          tries?: number
          sent_at?: string
          is_held?: boolean
          proof?: string | null
        }
        Update: {
          phone?: string
          code_hash?: string
          tries?: number
          sent_at?: string
          is_held?: boolean
          proof?: string | null
        }
        Relationships: []
      }
      player_balances: {
        Row: {
          id: string
          player_id: string
          balance: number
          total_won: number
          total_lost: number
          hands_played: number
          blinds_won: number
        }
        Insert: {
          id?: string
          player_id: string
          balance?: number
          total_won?: number
          total_lost?: number
          hands_played?: number
          blinds_won?: number
        }
        Update: {
          id?: string
          player_id?: string
          balance?: number
          total_won?: number
          total_lost?: number
          hands_played?: number
          blinds_won?: number
        }
        Relationships: [
          { foreignKeyName: 'player_balances_player_id_fkey'; columns: ['player_id']; isOneToOne: true; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'player_balances_player_id_fkey'; columns: ['player_id']; isOneToOne: true; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      players: {
        Row: {
          id: string
          name: string
          email: string | null
          phone: string | null
          telegram: string | null
          telegram_username: string | null
          avatar_url: string | null
          elo_rating: number
          games_played: number
          wins: number
          manual_rank: string | null
          user_id: string | null
          auth_id: string | null
          clan_id: string | null
          bot_kind: 'test' | 'online' | 'cash' | null
          created_by: string | null
          created_at: string
          updated_at: string
          is_gone: boolean
          name_key: string | null
          base_elo: number
          rated_since: string
          played_since: string
          rated_over: string
          played_over: string
          hidden_in: string[] | null
        }
        Insert: {
          id?: string
          name: string
          email?: string | null
          phone?: string | null
          telegram?: string | null
          telegram_username?: string | null
          avatar_url?: string | null
          elo_rating?: number
          games_played?: number
          wins?: number
          manual_rank?: string | null
          user_id?: string | null
          auth_id?: string | null
          clan_id?: string | null
          bot_kind?: 'test' | 'online' | 'cash' | null
          created_by?: string | null
          created_at?: string
          updated_at?: string
          is_gone?: boolean
          name_key?: string | null
          base_elo?: number
          rated_since?: string
          played_since?: string
          rated_over?: string
          played_over?: string
          hidden_in?: string[] | null
        }
        Update: {
          id?: string
          name?: string
          email?: string | null
          phone?: string | null
          telegram?: string | null
          telegram_username?: string | null
          avatar_url?: string | null
          elo_rating?: number
          games_played?: number
          wins?: number
          manual_rank?: string | null
          user_id?: string | null
          auth_id?: string | null
          clan_id?: string | null
          bot_kind?: 'test' | 'online' | 'cash' | null
          created_by?: string | null
          created_at?: string
          updated_at?: string
          is_gone?: boolean
          name_key?: string | null
          base_elo?: number
          rated_since?: string
          played_since?: string
          rated_over?: string
          played_over?: string
          hidden_in?: string[] | null
        }
        Relationships: []
      }
      poker_actions: {
        Row: {
          id: string
          hand_id: string
          player_id: string
          seat_number: number
          phase: 'preflop' | 'flop' | 'turn' | 'river' | 'showdown'
          action_type: 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'all-in'
          amount: number | null
          action_order: number
          created_at: string
        }
        Insert: {
          id?: string
          hand_id: string
          player_id: string
          seat_number: number
          phase: 'preflop' | 'flop' | 'turn' | 'river' | 'showdown'
          action_type: 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'all-in'
          amount?: number | null
          action_order: number
          created_at?: string
        }
        Update: {
          id?: string
          hand_id?: string
          player_id?: string
          seat_number?: number
          phase?: 'preflop' | 'flop' | 'turn' | 'river' | 'showdown'
          action_type?: 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'all-in'
          amount?: number | null
          action_order?: number
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'poker_actions_hand_id_fkey'; columns: ['hand_id']; isOneToOne: false; referencedRelation: 'poker_hands'; referencedColumns: ['id'] },
        ]
      }
      poker_bans: {
        Row: {
          id: string
          player_id: string | null
          reason: string
          banned_at: string
          expires_at: string | null
          banned_by: string | null
          user_id: string | null
        }
        Insert: {
          id?: string
          player_id?: string | null
          reason: string
          banned_at?: string
          expires_at?: string | null
          banned_by?: string | null
          user_id?: string | null
        }
        Update: {
          id?: string
          player_id?: string | null
          reason?: string
          banned_at?: string
          expires_at?: string | null
          banned_by?: string | null
          user_id?: string | null
        }
        Relationships: [
          { foreignKeyName: 'poker_bans_player_id_fkey'; columns: ['player_id']; isOneToOne: true; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'poker_bans_player_id_fkey'; columns: ['player_id']; isOneToOne: true; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      poker_hand_players: {
        Row: {
          id: string
          hand_id: string
          player_id: string
          seat_number: number
          stack_start: number
          stack_end: number | null
          hole_cards: string[] | null
          bet_amount: number
          is_folded: boolean
          is_all_in: boolean
          hand_rank: string | null
          won_amount: number | null
          created_at: string
          is_shown: boolean
        }
        Insert: {
          id?: string
          hand_id: string
          player_id: string
          seat_number: number
          stack_start: number
          stack_end?: number | null
          hole_cards?: string[] | null
          bet_amount?: number
          is_folded?: boolean
          is_all_in?: boolean
          hand_rank?: string | null
          won_amount?: number | null
          created_at?: string
          is_shown?: boolean
        }
        Update: {
          id?: string
          hand_id?: string
          player_id?: string
          seat_number?: number
          stack_start?: number
          stack_end?: number | null
          hole_cards?: string[] | null
          bet_amount?: number
          is_folded?: boolean
          is_all_in?: boolean
          hand_rank?: string | null
          won_amount?: number | null
          created_at?: string
          is_shown?: boolean
        }
        Relationships: [
          { foreignKeyName: 'poker_hand_players_hand_id_fkey'; columns: ['hand_id']; isOneToOne: false; referencedRelation: 'poker_hands'; referencedColumns: ['id'] },
        ]
      }
      poker_hands: {
        Row: {
          id: string
          table_id: string | null
          hand_number: number
          phase: 'preflop' | 'flop' | 'turn' | 'river' | 'showdown' | 'complete'
          pot: number
          side_pots: Json | null
          community_cards: string[] | null
          dealer_seat: number | null
          small_blind_seat: number | null
          big_blind_seat: number | null
          current_player_seat: number | null
          winners: Json | null
          started_at: string
          completed_at: string | null
          created_at: string
          small_blind: number | null
          big_blind: number | null
          ante: number | null
          rake: number
          second_board: string[] | null
          setup: Json
          live_seats: Json | null
          live_table: Json | null
          is_void: boolean
          tournament_level: number | null
          tournament_round: number | null
        }
        Insert: {
          id?: string
          table_id?: string | null
          hand_number?: number
          phase?: 'preflop' | 'flop' | 'turn' | 'river' | 'showdown' | 'complete'
          pot?: number
          side_pots?: Json | null
          community_cards?: string[] | null
          dealer_seat?: number | null
          small_blind_seat?: number | null
          big_blind_seat?: number | null
          current_player_seat?: number | null
          winners?: Json | null
          started_at?: string
          completed_at?: string | null
          created_at?: string
          small_blind?: number | null
          big_blind?: number | null
          ante?: number | null
          rake?: number
          second_board?: string[] | null
          setup?: Json
          live_seats?: Json | null
          live_table?: Json | null
          is_void?: boolean
          tournament_level?: number | null
          tournament_round?: number | null
        }
        Update: {
          id?: string
          table_id?: string | null
          hand_number?: number
          phase?: 'preflop' | 'flop' | 'turn' | 'river' | 'showdown' | 'complete'
          pot?: number
          side_pots?: Json | null
          community_cards?: string[] | null
          dealer_seat?: number | null
          small_blind_seat?: number | null
          big_blind_seat?: number | null
          current_player_seat?: number | null
          winners?: Json | null
          started_at?: string
          completed_at?: string | null
          created_at?: string
          small_blind?: number | null
          big_blind?: number | null
          ante?: number | null
          rake?: number
          second_board?: string[] | null
          setup?: Json
          live_seats?: Json | null
          live_table?: Json | null
          is_void?: boolean
          tournament_level?: number | null
          tournament_round?: number | null
        }
        Relationships: [
          { foreignKeyName: 'poker_hands_table_id_fkey'; columns: ['table_id']; isOneToOne: false; referencedRelation: 'poker_tables'; referencedColumns: ['id'] },
        ]
      }
      poker_seat_changes: {
        Row: {
          id: string
          table_id: string
          player_id: string
          kind: 'chips' | 'leave'
          amount: number
          created_at: string
          seat_number: number | null
        }
        Insert: {
          id?: string
          table_id: string
          player_id: string
          kind: 'chips' | 'leave'
          amount?: number
          created_at?: string
          seat_number?: number | null
        }
        Update: {
          id?: string
          table_id?: string
          player_id?: string
          kind?: 'chips' | 'leave'
          amount?: number
          created_at?: string
          seat_number?: number | null
        }
        Relationships: [
          { foreignKeyName: 'poker_seat_changes_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'poker_seat_changes_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'poker_seat_changes_table_id_fkey'; columns: ['table_id']; isOneToOne: false; referencedRelation: 'poker_tables'; referencedColumns: ['id'] },
        ]
      }
      poker_servers: {
        Row: {
          id: string
          address: string
          seen_at: string
        }
        Insert: {
          id: string
          address?: string
          seen_at?: string
        }
        Update: {
          id?: string
          address?: string
          seen_at?: string
        }
        Relationships: []
      }
      poker_table_players: {
        Row: {
          id: string
          table_id: string
          player_id: string
          seat_number: number
          stack: number
          status: string
          joined_at: string
          notes: Json
          shown_stack?: number | null
        }
        Insert: {
          id?: string
          table_id: string
          player_id: string
          seat_number: number
          stack?: number
          status?: string
          joined_at?: string
          notes?: Json
        }
        Update: {
          id?: string
          table_id?: string
          player_id?: string
          seat_number?: number
          stack?: number
          status?: string
          joined_at?: string
          notes?: Json
        }
        Relationships: [
          { foreignKeyName: 'poker_table_players_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'poker_table_players_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'poker_table_players_table_id_fkey'; columns: ['table_id']; isOneToOne: false; referencedRelation: 'poker_tables'; referencedColumns: ['id'] },
        ]
      }
      poker_tables: {
        Row: {
          id: string
          name: string
          table_type: 'cash' | 'tournament'
          game_type: 'holdem'
          tournament_id: string | null
          status: 'waiting' | 'playing' | 'paused' | 'active'
          small_blind: number
          big_blind: number
          ante: number
          min_buy_in: number
          max_buy_in: number
          max_players: number
          action_time_seconds: number
          time_bank_seconds: number
          auto_start_enabled: boolean
          auto_start_delay_seconds: number
          straddle_enabled: boolean
          mississippi_straddle_enabled: boolean
          max_straddle_count: number
          button_ante_enabled: boolean
          button_ante_amount: number
          big_blind_ante_enabled: boolean
          big_blind_ante_amount: number
          bomb_pot_enabled: boolean
          bomb_pot_multiplier: number
          bomb_pot_interval: number
          bomb_pot_double_board: boolean
          run_it_twice_enabled: boolean
          chat_enabled: boolean
          chat_slow_mode: boolean
          chat_slow_mode_interval: number
          rake_percent: number
          rake_cap: number
          current_hand_id: string | null
          created_at: string
          updated_at: string
          server_id: string | null
          closed_at: string | null
        }
        Insert: {
          id?: string
          name: string
          table_type?: 'cash' | 'tournament'
          game_type?: 'holdem'
          tournament_id?: string | null
          status?: 'waiting' | 'playing' | 'paused' | 'active'
          small_blind?: number
          big_blind?: number
          ante?: number
          min_buy_in?: number
          max_buy_in?: number
          max_players?: number
          action_time_seconds?: number
          time_bank_seconds?: number
          auto_start_enabled?: boolean
          auto_start_delay_seconds?: number
          straddle_enabled?: boolean
          mississippi_straddle_enabled?: boolean
          max_straddle_count?: number
          button_ante_enabled?: boolean
          button_ante_amount?: number
          big_blind_ante_enabled?: boolean
          big_blind_ante_amount?: number
          bomb_pot_enabled?: boolean
          bomb_pot_multiplier?: number
          bomb_pot_interval?: number
          bomb_pot_double_board?: boolean
          run_it_twice_enabled?: boolean
          chat_enabled?: boolean
          chat_slow_mode?: boolean
          chat_slow_mode_interval?: number
          rake_percent?: number
          rake_cap?: number
          current_hand_id?: string | null
          created_at?: string
          updated_at?: string
          server_id?: string | null
          closed_at?: string | null
        }
        Update: {
          id?: string
          name?: string
          table_type?: 'cash' | 'tournament'
          game_type?: 'holdem'
          tournament_id?: string | null
          status?: 'waiting' | 'playing' | 'paused' | 'active'
          small_blind?: number
          big_blind?: number
          ante?: number
          min_buy_in?: number
          max_buy_in?: number
          max_players?: number
          action_time_seconds?: number
          time_bank_seconds?: number
          auto_start_enabled?: boolean
          auto_start_delay_seconds?: number
          straddle_enabled?: boolean
          mississippi_straddle_enabled?: boolean
          max_straddle_count?: number
          button_ante_enabled?: boolean
          button_ante_amount?: number
          big_blind_ante_enabled?: boolean
          big_blind_ante_amount?: number
          bomb_pot_enabled?: boolean
          bomb_pot_multiplier?: number
          bomb_pot_interval?: number
          bomb_pot_double_board?: boolean
          run_it_twice_enabled?: boolean
          chat_enabled?: boolean
          chat_slow_mode?: boolean
          chat_slow_mode_interval?: number
          rake_percent?: number
          rake_cap?: number
          current_hand_id?: string | null
          created_at?: string
          updated_at?: string
          server_id?: string | null
          closed_at?: string | null
        }
        Relationships: [
          { foreignKeyName: 'poker_tables_server_id_fkey'; columns: ['server_id']; isOneToOne: false; referencedRelation: 'poker_servers'; referencedColumns: ['id'] },
          { foreignKeyName: 'poker_tables_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'online_poker_tournaments'; referencedColumns: ['id'] },
        ]
      }
      profiles: {
        Row: {
          id: string
          user_id: string
          email: string | null
          full_name: string | null
          avatar_url: string | null
          created_at: string
          updated_at: string
          email_since: string
          somebody_else: string[]
        }
        Insert: {
          id?: string
          user_id: string
          email?: string | null
          full_name?: string | null
          avatar_url?: string | null
          created_at?: string
          updated_at?: string
          email_since?: string
          somebody_else?: string[]
        }
        Update: {
          id?: string
          user_id?: string
          email?: string | null
          full_name?: string | null
          avatar_url?: string | null
          created_at?: string
          updated_at?: string
          email_since?: string
          somebody_else?: string[]
        }
        Relationships: []
      }
      push_subscriptions: {
        Row: {
          id: string
          user_id: string
          player_id: string | null
          endpoint: string
          p256dh: string
          auth: string
          created_at: string
          session_id: string | null
        }
        Insert: {
          id?: string
          user_id?: string
          player_id?: string | null
          endpoint: string
          p256dh: string
          auth: string
          created_at?: string
          session_id?: string | null
        }
        Update: {
          id?: string
          user_id?: string
          player_id?: string | null
          endpoint?: string
          p256dh?: string
          auth?: string
          created_at?: string
          session_id?: string | null
        }
        Relationships: [
          { foreignKeyName: 'push_subscriptions_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'push_subscriptions_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
        ]
      }
      sent_timed_pushes: {
        Row: {
          tournament_id: string
          event: string
          day: string
          taken_at: string
          is_being_sent: boolean
        }
        Insert: {
          tournament_id: string
          event: string
          day: string
          taken_at?: string
          is_being_sent?: boolean
        }
        Update: {
          tournament_id?: string
          event?: string
          day?: string
          taken_at?: string
          is_being_sent?: boolean
        }
        Relationships: [
          { foreignKeyName: 'sent_timed_pushes_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'sent_timed_pushes_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_bounty_targets: {
        Row: {
          id: string
          tournament_id: string
          player_id: string
          bounty_rps: number
          is_active: boolean
          claimed_by: string | null
          claimed_at: string | null
          created_at: string
        }
        Insert: {
          id?: string
          tournament_id: string
          player_id: string
          bounty_rps: number
          is_active?: boolean
          claimed_by?: string | null
          claimed_at?: string | null
          created_at?: string
        }
        Update: {
          id?: string
          tournament_id?: string
          player_id?: string
          bounty_rps?: number
          is_active?: boolean
          claimed_by?: string | null
          claimed_at?: string | null
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'tournament_bounty_targets_claimed_by_fkey'; columns: ['claimed_by']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_bounty_targets_claimed_by_fkey'; columns: ['claimed_by']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_bounty_targets_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_bounty_targets_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_bounty_targets_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_bounty_targets_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_news: {
        Row: {
          id: number
          tournament_id: string
          kind: string
          player_ids: string[]
          created_at: string
          due_at: string
          tries: number
        }
        Insert: {
          id: number
          tournament_id: string
          kind: string
          player_ids?: string[]
          created_at?: string
          due_at?: string
          tries?: number
        }
        Update: {
          id?: number
          tournament_id?: string
          kind?: string
          player_ids?: string[]
          created_at?: string
          due_at?: string
          tries?: number
        }
        Relationships: [
          { foreignKeyName: 'tournament_news_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_news_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_payouts: {
        Row: {
          id: string
          tournament_id: string
          place: number
          percentage: number
          amount: number | null
          rps_points: number | null
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          tournament_id: string
          place: number
          percentage: number
          amount?: number | null
          rps_points?: number | null
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          tournament_id?: string
          place?: number
          percentage?: number
          amount?: number | null
          rps_points?: number | null
          created_at?: string
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'tournament_payouts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_payouts_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_queue: {
        Row: {
          id: string
          tournament_id: string
          player_id: string
          position: number
          notified_at: string | null
          created_at: string
          told_at: string | null
          is_being_told: boolean
        }
        Insert: {
          id?: string
          tournament_id: string
          player_id: string
          position?: number
          notified_at?: string | null
          created_at?: string
          told_at?: string | null
          is_being_told?: boolean
        }
        Update: {
          id?: string
          tournament_id?: string
          player_id?: string
          position?: number
          notified_at?: string | null
          created_at?: string
          told_at?: string | null
          is_being_told?: boolean
        }
        Relationships: [
          { foreignKeyName: 'tournament_queue_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_registrations: {
        Row: {
          id: string
          tournament_id: string
          player_id: string
          status: 'registered' | 'confirmed' | 'waitlisted' | 'playing' | 'active' | 'eliminated' | 'winner'
          chips: number
          seat_number: number | null
          reentries: number
          additional_sets: number
          rebuys: number
          addons: number
          pending_reentry: boolean
          pending_reentry_at: string | null
          pending_addon: boolean
          pending_addon_at: string | null
          final_position: number | null
          position: number | null
          eliminated_at: string | null
          created_at: string
          updated_at: string
          reentry_granted: boolean | null
          addon_granted: boolean | null
          answered_at: string | null
          is_own: boolean
          sold_chips: number
          counted_chips: number | null
          was_out_at: string | null
          back_at: string | null
          ticket_id: string | null
          freed_ticket_id: string | null
          earlier_terms: Json | null
        }
        Insert: {
          id?: string
          tournament_id: string
          player_id: string
          status?: 'registered' | 'confirmed' | 'waitlisted' | 'playing' | 'active' | 'eliminated' | 'winner'
          chips?: number
          seat_number?: number | null
          reentries?: number
          additional_sets?: number
          rebuys?: number
          addons?: number
          pending_reentry?: boolean
          pending_reentry_at?: string | null
          pending_addon?: boolean
          pending_addon_at?: string | null
          final_position?: number | null
          position?: number | null
          eliminated_at?: string | null
          created_at?: string
          updated_at?: string
          reentry_granted?: boolean | null
          addon_granted?: boolean | null
          answered_at?: string | null
          is_own?: boolean
          sold_chips?: number
          counted_chips?: number | null
          was_out_at?: string | null
          back_at?: string | null
          ticket_id?: string | null
          freed_ticket_id?: string | null
          earlier_terms?: Json | null
        }
        Update: {
          id?: string
          tournament_id?: string
          player_id?: string
          status?: 'registered' | 'confirmed' | 'waitlisted' | 'playing' | 'active' | 'eliminated' | 'winner'
          chips?: number
          seat_number?: number | null
          reentries?: number
          additional_sets?: number
          rebuys?: number
          addons?: number
          pending_reentry?: boolean
          pending_reentry_at?: string | null
          pending_addon?: boolean
          pending_addon_at?: string | null
          final_position?: number | null
          position?: number | null
          eliminated_at?: string | null
          created_at?: string
          updated_at?: string
          reentry_granted?: boolean | null
          addon_granted?: boolean | null
          answered_at?: string | null
          is_own?: boolean
          sold_chips?: number
          counted_chips?: number | null
          was_out_at?: string | null
          back_at?: string | null
          ticket_id?: string | null
          freed_ticket_id?: string | null
          earlier_terms?: Json | null
        }
        Relationships: [
          { foreignKeyName: 'tournament_registrations_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_registrations_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_registrations_ticket_id_fkey'; columns: ['ticket_id']; isOneToOne: false; referencedRelation: 'tournament_tickets'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_registrations_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_registrations_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_templates: {
        Row: {
          id: string
          clan_id: string | null
          name: string
          description: string | null
          tournament_format: 'freezeout' | 'reentry-additional' | 'knockout'
          participation_fee: number
          reentry_fee: number
          additional_fee: number
          starting_chips: number
          reentry_chips: number
          additional_chips: number
          max_players: number
          reentry_end_level: number
          additional_start_level: number | null
          additional_level: number
          additional_x2_enabled: boolean | null
          addon_enabled: boolean
          timer_duration: number
          knockout_bounty: number
          blind_structure_template_id: string | null
          custom_blind_levels: Json | null
          created_at: string
          updated_at: string
        }
        Insert: {
          id?: string
          clan_id?: string | null
          name: string
          description?: string | null
          tournament_format?: 'freezeout' | 'reentry-additional' | 'knockout'
          participation_fee?: number
          reentry_fee?: number
          additional_fee?: number
          starting_chips?: number
          reentry_chips?: number
          additional_chips?: number
          max_players?: number
          reentry_end_level?: number
          additional_start_level?: number | null
          additional_level?: number
          additional_x2_enabled?: boolean | null
          addon_enabled?: boolean
          timer_duration?: number
          knockout_bounty?: number
          blind_structure_template_id?: string | null
          custom_blind_levels?: Json | null
          created_at?: string
          updated_at?: string
        }
        Update: {
          id?: string
          clan_id?: string | null
          name?: string
          description?: string | null
          tournament_format?: 'freezeout' | 'reentry-additional' | 'knockout'
          participation_fee?: number
          reentry_fee?: number
          additional_fee?: number
          starting_chips?: number
          reentry_chips?: number
          additional_chips?: number
          max_players?: number
          reentry_end_level?: number
          additional_start_level?: number | null
          additional_level?: number
          additional_x2_enabled?: boolean | null
          addon_enabled?: boolean
          timer_duration?: number
          knockout_bounty?: number
          blind_structure_template_id?: string | null
          custom_blind_levels?: Json | null
          created_at?: string
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'tournament_templates_blind_structure_template_id_fkey'; columns: ['blind_structure_template_id']; isOneToOne: false; referencedRelation: 'blind_structure_templates'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_templates_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      tournament_tickets: {
        Row: {
          id: string
          player_id: string
          won_from_tournament_id: string | null
          finish_position: number | null
          entry_type: 'offline_entry'
          entry_count: number
          status: 'active' | 'used' | 'expired'
          issued_at: string
          expires_at: string | null
          used_at: string | null
          offline_tournament_id: string | null
          updated_at: string
        }
        Insert: {
          id?: string
          player_id: string
          won_from_tournament_id?: string | null
          finish_position?: number | null
          entry_type?: 'offline_entry'
          entry_count?: number
          status?: 'active' | 'used' | 'expired'
          issued_at?: string
          expires_at?: string | null
          used_at?: string | null
          offline_tournament_id?: string | null
          updated_at?: string
        }
        Update: {
          id?: string
          player_id?: string
          won_from_tournament_id?: string | null
          finish_position?: number | null
          entry_type?: 'offline_entry'
          entry_count?: number
          status?: 'active' | 'used' | 'expired'
          issued_at?: string
          expires_at?: string | null
          used_at?: string | null
          offline_tournament_id?: string | null
          updated_at?: string
        }
        Relationships: [
          { foreignKeyName: 'tournament_tickets_offline_tournament_id_fkey'; columns: ['offline_tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_tickets_offline_tournament_id_fkey'; columns: ['offline_tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_tickets_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_tickets_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_tickets_won_from_tournament_id_fkey'; columns: ['won_from_tournament_id']; isOneToOne: false; referencedRelation: 'online_poker_tournaments'; referencedColumns: ['id'] },
        ]
      }
      tournaments: {
        Row: {
          id: string
          clan_id: string | null
          name: string
          description: string | null
          start_time: string
          tournament_format: 'freezeout' | 'reentry-additional' | 'knockout' | 'reentry' | 'additional' | 'rebuy' | 'pko' | 'bounty' | 'turbo' | 'satellite' | null
          participation_fee: number | null
          starting_chips: number
          max_players: number | null
          reentry_fee: number | null
          reentry_chips: number | null
          reentry_end_level: number | null
          additional_fee: number | null
          additional_chips: number | null
          additional_start_level: number | null
          additional_level: number | null
          additional_x2_enabled: boolean
          knockout_bounty: number | null
          break_start_level: number | null
          background_image_url: string | null
          voice_control_enabled: boolean
          is_published: boolean
          status: 'scheduled' | 'registration' | 'running' | 'paused' | 'finished' | 'completed' | 'cancelled' | 'upcoming' | 'active'
          registration_open: boolean
          is_archived: boolean
          started_at: string | null
          finished_at: string | null
          players_per_table: number | null
          current_level: number | null
          current_small_blind: number | null
          current_big_blind: number | null
          timer_duration: number | null
          timer_remaining: number | null
          level_started_at: string | null
          buy_in: number | null
          rebuy_cost: number | null
          addon_cost: number | null
          rebuy_chips: number | null
          addon_chips: number | null
          rebuy_end_level: number | null
          addon_level: number | null
          last_voice_command: string | null
          voice_session_id: string | null
          created_at: string
          updated_at: string
          announced_at: string | null
          announced_start: string | null
          is_closed_by_hand: boolean
          points_per_rouble: number | null
          is_recount_due: boolean
          level_left: number | null
          led_at: string | null
          is_forgotten: boolean
          time_zone: string | null
          is_current?: boolean | null
          is_listed?: boolean | null
          is_on_portal?: boolean | null
          is_open_to_me?: boolean | null
          is_own?: boolean | null
          is_to_come?: boolean | null
        }
        Insert: {
          id?: string
          clan_id?: string | null
          name: string
          description?: string | null
          start_time: string
          tournament_format?: 'freezeout' | 'reentry-additional' | 'knockout' | 'reentry' | 'additional' | 'rebuy' | 'pko' | 'bounty' | 'turbo' | 'satellite' | null
          participation_fee?: number | null
          starting_chips?: number
          max_players?: number | null
          reentry_fee?: number | null
          reentry_chips?: number | null
          reentry_end_level?: number | null
          additional_fee?: number | null
          additional_chips?: number | null
          additional_start_level?: number | null
          additional_level?: number | null
          additional_x2_enabled?: boolean
          knockout_bounty?: number | null
          break_start_level?: number | null
          background_image_url?: string | null
          voice_control_enabled?: boolean
          is_published?: boolean
          status?: 'scheduled' | 'registration' | 'running' | 'paused' | 'finished' | 'completed' | 'cancelled' | 'upcoming' | 'active'
          registration_open?: boolean
          is_archived?: boolean
          started_at?: string | null
          finished_at?: string | null
          players_per_table?: number | null
          current_level?: number | null
          current_small_blind?: number | null
          current_big_blind?: number | null
          timer_duration?: number | null
          timer_remaining?: number | null
          level_started_at?: string | null
          buy_in?: number | null
          rebuy_cost?: number | null
          addon_cost?: number | null
          rebuy_chips?: number | null
          addon_chips?: number | null
          rebuy_end_level?: number | null
          addon_level?: number | null
          last_voice_command?: string | null
          voice_session_id?: string | null
          created_at?: string
          updated_at?: string
          announced_at?: string | null
          announced_start?: string | null
          is_closed_by_hand?: boolean
          points_per_rouble?: number | null
          is_recount_due?: boolean
          level_left?: number | null
          led_at?: string | null
          is_forgotten?: boolean
          time_zone?: string | null
        }
        Update: {
          id?: string
          clan_id?: string | null
          name?: string
          description?: string | null
          start_time?: string
          tournament_format?: 'freezeout' | 'reentry-additional' | 'knockout' | 'reentry' | 'additional' | 'rebuy' | 'pko' | 'bounty' | 'turbo' | 'satellite' | null
          participation_fee?: number | null
          starting_chips?: number
          max_players?: number | null
          reentry_fee?: number | null
          reentry_chips?: number | null
          reentry_end_level?: number | null
          additional_fee?: number | null
          additional_chips?: number | null
          additional_start_level?: number | null
          additional_level?: number | null
          additional_x2_enabled?: boolean
          knockout_bounty?: number | null
          break_start_level?: number | null
          background_image_url?: string | null
          voice_control_enabled?: boolean
          is_published?: boolean
          status?: 'scheduled' | 'registration' | 'running' | 'paused' | 'finished' | 'completed' | 'cancelled' | 'upcoming' | 'active'
          registration_open?: boolean
          is_archived?: boolean
          started_at?: string | null
          finished_at?: string | null
          players_per_table?: number | null
          current_level?: number | null
          current_small_blind?: number | null
          current_big_blind?: number | null
          timer_duration?: number | null
          timer_remaining?: number | null
          level_started_at?: string | null
          buy_in?: number | null
          rebuy_cost?: number | null
          addon_cost?: number | null
          rebuy_chips?: number | null
          addon_chips?: number | null
          rebuy_end_level?: number | null
          addon_level?: number | null
          last_voice_command?: string | null
          voice_session_id?: string | null
          created_at?: string
          updated_at?: string
          announced_at?: string | null
          announced_start?: string | null
          is_closed_by_hand?: boolean
          points_per_rouble?: number | null
          is_recount_due?: boolean
          level_left?: number | null
          led_at?: string | null
          is_forgotten?: boolean
          time_zone?: string | null
        }
        Relationships: [
          { foreignKeyName: 'tournaments_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      user_roles: {
        Row: {
          user_id: string
          role: 'admin' | 'editor' | 'user'
          created_at: string
        }
        Insert: {
          user_id: string
          role?: 'admin' | 'editor' | 'user'
          created_at?: string
        }
        Update: {
          user_id?: string
          role?: 'admin' | 'editor' | 'user'
          created_at?: string
        }
        Relationships: []
      }
      voice_announcements: {
        Row: {
          id: string
          tournament_id: string | null
          message: string
          announcement_type: string
          auto_generated: boolean
          scheduled_at: string | null
          delivered_at: string | null
          created_at: string
        }
        Insert: {
          id?: string
          tournament_id?: string | null
          message: string
          announcement_type?: string
          auto_generated?: boolean
          scheduled_at?: string | null
          delivered_at?: string | null
          created_at?: string
        }
        Update: {
          id?: string
          tournament_id?: string | null
          message?: string
          announcement_type?: string
          auto_generated?: boolean
          scheduled_at?: string | null
          delivered_at?: string | null
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'voice_announcements_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'voice_announcements_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      voice_commands_log: {
        Row: {
          id: string
          tournament_id: string | null
          command: string
          success: boolean
          execution_time_ms: number | null
          created_at: string
        }
        Insert: {
          id?: string
          tournament_id?: string | null
          command: string
          success: boolean
          execution_time_ms?: number | null
          created_at?: string
        }
        Update: {
          id?: string
          tournament_id?: string | null
          command?: string
          success?: boolean
          execution_time_ms?: number | null
          created_at?: string
        }
        Relationships: [
          { foreignKeyName: 'voice_commands_log_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'voice_commands_log_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      voice_settings: {
        Row: {
          id: string
          user_id: string
          voice_enabled: boolean | null
          voice_language: 'ru' | 'en' | 'es' | 'fr' | 'de' | null
          confidence_threshold: number | null
          auto_confirm_critical: boolean | null
          volume_level: number | null
          voice_speed: number | null
          voice_provider: 'elevenlabs' | 'system' | null
          elevenlabs_voice: 'Aria' | 'Roger' | 'Sarah' | 'George' | 'Charlotte' | null
          browser_tts_fallback: boolean | null
          warning_intervals: Json | null
          updated_at: string
        }
        Insert: {
          id?: string
          user_id?: string
          voice_enabled?: boolean | null
          voice_language?: 'ru' | 'en' | 'es' | 'fr' | 'de' | null
          confidence_threshold?: number | null
          auto_confirm_critical?: boolean | null
          volume_level?: number | null
          voice_speed?: number | null
          voice_provider?: 'elevenlabs' | 'system' | null
          elevenlabs_voice?: 'Aria' | 'Roger' | 'Sarah' | 'George' | 'Charlotte' | null
          browser_tts_fallback?: boolean | null
          warning_intervals?: Json | null
          updated_at?: string
        }
        Update: {
          id?: string
          user_id?: string
          voice_enabled?: boolean | null
          voice_language?: 'ru' | 'en' | 'es' | 'fr' | 'de' | null
          confidence_threshold?: number | null
          auto_confirm_critical?: boolean | null
          volume_level?: number | null
          voice_speed?: number | null
          voice_provider?: 'elevenlabs' | 'system' | null
          elevenlabs_voice?: 'Aria' | 'Roger' | 'Sarah' | 'George' | 'Charlotte' | null
          browser_tts_fallback?: boolean | null
          warning_intervals?: Json | null
          updated_at?: string
        }
        Relationships: []
      }
      voice_time_intervals: {
        Row: {
          id: string
          user_id: string
          name: string
          seconds: number
          message: string
          is_active: boolean
        }
        Insert: {
          id?: string
          user_id?: string
          name: string
          seconds: number
          message: string
          is_active?: boolean
        }
        Update: {
          id?: string
          user_id?: string
          name?: string
          seconds?: number
          message?: string
          is_active?: boolean
        }
        Relationships: []
      }
    }
    Views: {
      club_telegram: {
        Row: {
          clan_id: string
          telegram_channel_id: string | null
          token_stored: boolean | null
          token_last_four: string | null
        }
        Relationships: [
          { foreignKeyName: 'clan_secrets_clan_id_fkey'; columns: ['clan_id']; isOneToOne: true; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
      player_contacts: {
        Row: {
          id: string
          email: string | null
          phone: string | null
          telegram: string | null
          telegram_username: string | null
          clan_id: string | null
        }
        Relationships: []
      }
      queue_places: {
        Row: {
          id: string
          tournament_id: string
          player_id: string
          notified_at: string | null
          place: number | null
        }
        Relationships: [
          { foreignKeyName: 'tournament_queue_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'players'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_player_id_fkey'; columns: ['player_id']; isOneToOne: false; referencedRelation: 'player_contacts'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_counts: {
        Row: {
          tournament_id: string
          entries: number | null
          reentries: number
          additional_sets: number
          tickets: number | null
          entry_money: number | null
          reentry_money: number | null
          addon_money: number | null
          playing: number | null
          chips: number
          missing_stacks: number | null
          rps_pool: number | null
          tables: number | null
        }
        Relationships: [
          { foreignKeyName: 'tournament_registrations_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_registrations_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournament_offers: {
        Row: {
          tournament_id: string
          offered: number | null
        }
        Relationships: [
          { foreignKeyName: 'tournament_queue_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments'; referencedColumns: ['id'] },
          { foreignKeyName: 'tournament_queue_tournament_id_fkey'; columns: ['tournament_id']; isOneToOne: false; referencedRelation: 'tournaments_display'; referencedColumns: ['id'] },
        ]
      }
      tournaments_display: {
        Row: {
          id: string
          clan_id: string | null
          name: string
          description: string | null
          start_time: string
          tournament_format: 'freezeout' | 'reentry-additional' | 'knockout' | 'reentry' | 'additional' | 'rebuy' | 'pko' | 'bounty' | 'turbo' | 'satellite' | null
          participation_fee: number | null
          starting_chips: number
          max_players: number | null
          reentry_fee: number | null
          reentry_chips: number | null
          reentry_end_level: number | null
          additional_fee: number | null
          additional_chips: number | null
          additional_start_level: number | null
          additional_level: number | null
          additional_x2_enabled: boolean
          knockout_bounty: number | null
          break_start_level: number | null
          background_image_url: string | null
          voice_control_enabled: boolean
          is_published: boolean
          status: 'scheduled' | 'registration' | 'running' | 'paused' | 'finished' | 'completed' | 'cancelled' | 'upcoming' | 'active'
          registration_open: boolean
          is_archived: boolean
          started_at: string | null
          finished_at: string | null
          players_per_table: number | null
          current_level: number | null
          current_small_blind: number | null
          current_big_blind: number | null
          timer_duration: number | null
          timer_remaining: number | null
          level_started_at: string | null
          buy_in: number | null
          rebuy_cost: number | null
          addon_cost: number | null
          rebuy_chips: number | null
          addon_chips: number | null
          rebuy_end_level: number | null
          addon_level: number | null
          last_voice_command: string | null
          voice_session_id: string | null
          created_at: string
          updated_at: string
          announced_at: string | null
          announced_start: string | null
          is_closed_by_hand: boolean
          points_per_rouble: number | null
          is_recount_due: boolean
          level_left: number | null
          led_at: string | null
          is_forgotten: boolean
          time_zone: string | null
          participant_count: number | null
          total_rps_pool: number | null
        }
        Relationships: [
          { foreignKeyName: 'tournaments_clan_id_fkey'; columns: ['clan_id']; isOneToOne: false; referencedRelation: 'clans'; referencedColumns: ['id'] },
        ]
      }
    }
    Functions: {
      accept_club_role: {
        Args: {
          p_clan_id: string
        }
        Returns: undefined
      }
      accept_from_queue: {
        Args: {
          p_entry_id: string
          p_more_places?: number
        }
        Returns: undefined
      }
      add_club_player: {
        Args: {
          p_clan_id: string
          p_person: Json
        }
        Returns: Json | null
      }
      add_up_clubs: {
        Args: never
        Returns: undefined
      }
      admin_diamond_transaction: {
        Args: {
          p_player_id: string
          p_amount: number
          p_type: string
          p_description?: string | null
          p_key?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      advance_online_tournament_level: {
        Args: {
          p_tournament_id: string
          p_key?: string | null
          p_seen?: number | null
        }
        Returns: {
          level: number
        }
      }
      archive_tournament: {
        Args: {
          p_tournament_id: string
        }
        Returns: boolean | null
      }
      ask_for_number: {
        Args: {
          p_phone: string
        }
        Returns: string | null
      }
      assign_player_rank_safe: {
        Args: {
          p_player_id: string
          p_rank?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
          player_name: string | null
        }
      }
      assign_tournament_seats: {
        Args: {
          p_tournament_id: string
          p_seats: Json
          p_players_per_table?: number | null
          p_key?: string | null
          p_emptied?: Json
        }
        Returns: undefined
      }
      balance_tournament_tables: {
        Args: {
          p_tournament_id: string
        }
        Returns: undefined
      }
      ban_poker_player: {
        Args: {
          p_player_id: string
          p_reason: string
          p_expires_at?: string | null
        }
        Returns: {
          error: string | null
          is_waiting: boolean | null
        }
      }
      begin_call: {
        Args: {
          p_request: string
        }
        Returns: {
          is_known: boolean | null
          is_under_way: boolean | null
          is_lost: boolean | null
          answer: string | null
        }
      }
      begin_joining: {
        Args: {
          p_other?: string | null
        }
        Returns: string | null
      }
      blog_posts: {
        Args: {
          p_id?: string | null
          p_drafts?: boolean
        }
        Returns: string | null
      }
      buy_poker_chips: {
        Args: {
          p_table_id: string
          p_player_id: string
          p_amount: number
          p_key?: string | null
          p_seat?: number | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      calculate_final_positions: {
        Args: {
          tournament_id_param: string
        }
        Returns: undefined
      }
      change_blog_post: {
        Args: {
          p_id: string
          p_changes?: Json | null
          p_is_new?: boolean
          p_older?: Json
          p_seen?: string | null
        }
        Returns: undefined
      }
      change_club_look: {
        Args: {
          p_clan_id: string
          p_changes: Json
        }
        Returns: undefined
      }
      change_entries: {
        Args: {
          p_tournament_id: string
          p_changes: Json
          p_key?: string | null
        }
        Returns: {
          entry_id: string | null
          seat: number | null
        }[]
      }
      change_online_stack: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_operation: string
          p_amount: number
          p_key?: string | null
        }
        Returns: {
          is_waiting: boolean | null
        }
      }
      change_player_credits: {
        Args: {
          p_amount: number
          p_player_id?: string | null
          p_key?: string | null
        }
        Returns: number | null
      }
      change_shared_setting: {
        Args: {
          p_key: string
          p_changes: Json
          p_defaults?: Json
        }
        Returns: undefined
      }
      check_phone_code: {
        Args: {
          p_phone: string
          p_code_hash: string
          p_sender: string
          p_used_hash?: string | null
        }
        Returns: boolean | null
      }
      claim_left_account: {
        Args: {
          p_telegram: string
        }
        Returns: string | null
      }
      claim_player: {
        Args: {
          p_user_id: string
          p_clan_id: string
          p_telegram: string
          p_telegram_username?: string | null
        }
        Returns: undefined
      }
      cleanup_stuck_poker_hands: {
        Args: never
        Returns: number | null
      }
      clear_test_players: {
        Args: never
        Returns: number | null
      }
      close_poker_hand: {
        Args: {
          p_server_id: string
          p_hand_id: string
          p_result: Json
        }
        Returns: Json | null
      }
      compare_players: {
        Args: {
          p_player_id: string
          p_opponent_id: string
          p_public_only?: boolean
        }
        Returns: {
          wins: number
          losses: number | null
          ties: number | null
          total: number | null
          average_place: number | null
          opponent_average_place: number | null
          tournaments: Json | null
        }
      }
      complete_tournament: {
        Args: {
          tournament_id_param: string
          p_version?: string | null
        }
        Returns: undefined
      }
      consolidate_tournament_tables: {
        Args: {
          p_tournament_id: string
        }
        Returns: undefined
      }
      correct_game_result: {
        Args: {
          p_result_id: string
          p_position: number
          p_elo_change: number
          p_others_change?: number | null
          p_seen?: Json | null
        }
        Returns: undefined
      }
      count_player_records: {
        Args: {
          p_player_ids: string[]
          p_clan_id?: string | null
        }
        Returns: {
          results: number | null
          entries: number | null
        }
      }
      create_club: {
        Args: {
          p_name: string
          p_description?: string | null
          p_emblem_id?: number | null
          p_seal_id?: number | null
        }
        Returns: string | null
      }
      create_default_blind_structure_safe: {
        Args: {
          p_tournament_id: string
        }
        Returns: undefined
      }
      create_online_tournament: {
        Args: {
          p_tournament: Json
          p_levels: Json
        }
        Returns: string | null
      }
      create_player_safe: {
        Args: {
          p_name: string
          p_email?: string | null
          p_telegram?: string | null
          p_avatar_url?: string | null
          p_user_id?: string | null
        }
        Returns: {
          success: boolean
          player: Json | null
          player_id: string | null
          error: string | null
        }
      }
      create_player_with_balance: {
        Args: {
          p_name: string
          p_email: string
          p_telegram: string
          p_balance: number
        }
        Returns: {
          id: string
          error: string | null
        }
      }
      create_poker_bots: {
        Args: {
          p_kind: string
          p_names: string[]
        }
        Returns: number | null
      }
      create_test_player: {
        Args: {
          p_name: string
        }
        Returns: string | null
      }
      decline_online_tournament_rebuy: {
        Args: {
          p_tournament_id: string
          p_player_id: string
        }
        Returns: undefined
      }
      delete_game_result: {
        Args: {
          p_result_id: string
          p_seen?: Json | null
        }
        Returns: undefined
      }
      delete_online_tournament: {
        Args: {
          p_tournament_id: string
        }
        Returns: undefined
      }
      delete_poker_bots: {
        Args: {
          p_kind: string
        }
        Returns: number | null
      }
      delete_poker_table: {
        Args: {
          p_table_id: string
        }
        Returns: {
          is_waiting: boolean | null
        }
      }
      delete_tournament_safe: {
        Args: {
          p_tournament_id: string
          p_status?: string | null
          p_with_results?: boolean
          p_entries?: number | null
        }
        Returns: undefined
      }
      doubt_number: {
        Args: {
          p_phone: string
        }
        Returns: Json | null
      }
      drop_phone_code: {
        Args: {
          p_phone: string
          p_code_hash: string
          p_sender: string
        }
        Returns: undefined
      }
      drop_sign_in_way: {
        Args: {
          p_address: string
        }
        Returns: undefined
      }
      eliminate_online_tournament_player: {
        Args: {
          p_tournament_id: string
          p_player_id: string
        }
        Returns: {
          finish_position: number | null
          tournament_completed: boolean | null
          is_waiting: boolean | null
        }
      }
      eliminate_player: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_knocker_id?: string | null
          p_reentries?: number | null
          p_gone_at?: string | null
          p_key?: string | null
          p_additional_sets?: number | null
        }
        Returns: number | null
      }
      end_call: {
        Args: {
          p_request: string
          p_answer?: string | null
          p_account?: string | null
          p_sender?: string | null
        }
        Returns: undefined
      }
      ensure_club_membership: {
        Args: {
          p_player_id: string
          p_clan_id: string
          p_role?: string
        }
        Returns: undefined
      }
      ensure_diamond_wallet: {
        Args: {
          p_player_id: string
        }
        Returns: undefined
      }
      enter_online_tournament: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_key?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      enter_poker_table: {
        Args: {
          p_table_id: string
          p_player_id?: string | null
        }
        Returns: Json | null
      }
      find_account: {
        Args: {
          p_email: string
        }
        Returns: string | null
      }
      find_changed_visitors: {
        Args: {
          p_visitors: Json
        }
        Returns: number[] | null
      }
      find_clubs: {
        Args: {
          p_sought: string
        }
        Returns: {
          id: string
          name: string
          logo_url: string | null
          is_public: boolean
          address: string
          head: string | null
        }[]
      }
      find_credit_movements: {
        Args: {
          p_sought?: string
          p_type?: string | null
        }
        Returns: {
          id: string
          player_id: string | null
          player_name: string | null
          type: string
          amount: number | null
          balance_before: number
          balance_after: number
          description: string | null
          created_at: string
        }[]
      }
      find_finished_tournaments: {
        Args: {
          p_clan_id?: string | null
          p_public_only?: boolean
          p_sought?: string
          p_from?: string
          p_to?: string
          p_limit?: number
          p_offset?: number
        }
        Returns: {
          id: string
          name: string
          start_time: string
          tournament_format: string | null
          participation_fee: number | null
          clan_id: string | null
          club_name: string | null
          club_logo: string | null
          players: number | null
          knockouts: number | null
          has_bounties: boolean | null
          winner_id: string | null
          winner_name: string | null
          winner_avatar: string | null
          found: number | null
        }[]
      }
      find_former_files: {
        Args: never
        Returns: {
          bucket_id: string | null
          name: string
        }[]
      }
      find_other_selves: {
        Args: never
        Returns: {
          id: string
          name: string
          games_played: number
          club: string | null
          has_account: boolean | null
          obstacle: string | null
          club_id: string | null
          has_joined: boolean | null
          is_alike: boolean | null
          is_refused: boolean | null
        }[]
      }
      find_play_ended_by_ban: {
        Args: {
          p_player_id: string
          p_expires_at?: string | null
        }
        Returns: {
          kind: string
          name: string
          starts_at: string | null
          chips: number
        }[]
      }
      find_players: {
        Args: {
          p_people: Json
          p_clan_id?: string | null
        }
        Returns: Json | null
      }
      find_players_and_accounts: {
        Args: {
          p_sought?: string
          p_order?: string
          p_descending?: boolean
          p_limit?: number
          p_offset?: number
        }
        Returns: {
          id: string
          name: string
          avatar_url: string | null
          email: string | null
          phone: string | null
          telegram: string | null
          elo_rating: number
          games_played: number
          wins: number
          created_at: string
          account_name: string | null
          account_email: string | null
          role: string | null
          found: number | null
        }[]
      }
      find_poker_hands: {
        Args: {
          p_sought?: string
          p_since?: string
          p_until?: string
          p_limit?: number
          p_offset?: number
        }
        Returns: {
          id: string
          hand_number: number
          table_name: string | null
          tournament_name: string | null
          phase: string
          pot: number
          is_void: boolean
          created_at: string
          completed_at: string | null
          found: number | null
        }[]
      }
      find_poker_players: {
        Args: {
          p_sought?: string
          p_order?: string
          p_limit?: number
          p_offset?: number
        }
        Returns: {
          id: string
          name: string
          avatar_url: string | null
          email: string | null
          telegram: string | null
          diamonds: number | null
          purchased: number | null
          spent: number | null
          diamonds_won: number | null
          credits: number | null
          total_won: number
          total_lost: number
          hands_played: number
          blinds_won: number
          is_banned: boolean | null
          found: number | null
        }[]
      }
      find_poker_server: {
        Args: {
          p_table_id: string
        }
        Returns: string | null
      }
      find_signature: {
        Args: {
          p_subdomain?: string | null
          p_custom_domain?: string | null
        }
        Returns: string | null
      }
      forget_evenings: {
        Args: never
        Returns: undefined
      }
      forget_hands: {
        Args: {
          p_days: number
        }
        Returns: undefined
      }
      forget_old: {
        Args: never
        Returns: undefined
      }
      get_audit_figures: {
        Args: {
          p_clan_id: string
          p_since: string
          p_zone: string
        }
        Returns: {
          total: number | null
          actors: number | null
          active_days: number | null
          categories: Json | null
          days: Json | null
        }[]
      }
      get_audit_log: {
        Args: {
          p_clan_id: string
          p_since: string
          p_sought?: string
        }
        Returns: {
          id: string
          happened_at: string | null
          category: string
          action: string | null
          description: string | null
          actor: string | null
          player: Json | null
          meta: Json | null
        }[]
      }
      get_backend_time: {
        Args: never
        Returns: number | null
      }
      get_balance_totals: {
        Args: {
          p_since: string
        }
        Returns: {
          credits: number | null
          won: number | null
          lost: number | null
          players: number | null
          diamonds: number | null
          purchased: number | null
          spent: number | null
          diamonds_won: number | null
          with_diamonds: number | null
          movements_today: number | null
        }
      }
      get_belongings: {
        Args: {
          p_player_ids: string[]
          p_as_ranked?: boolean
        }
        Returns: {
          people: string[] | null
          results: number | null
          entries: number | null
          diamonds: number | null
          tickets: number | null
          online_entries: number | null
          clubs: string[] | null
          plays: string[] | null
          administrators: string[] | null
        }
      }
      get_clan_news: {
        Args: {
          p_kind: string
          p_player_id: string
          p_clan_name: string
        }
        Returns: {
          recipient: string
          clan_name: string | null
          sender_name: string | null
        }
      }
      get_club_figures: {
        Args: {
          p_clan_id: string
          p_days: string[]
        }
        Returns: {
          tournaments: number | null
          finished: number | null
          running: number | null
          scheduled: number | null
          members: number | null
          results: number | null
          points: number | null
          finished_by_day: number[] | null
          results_by_day: number[] | null
        }[]
      }
      get_club_leaderboard: {
        Args: {
          p_clan_id: string
        }
        Returns: {
          id: string
          name: string
          avatar_url: string | null
          elo_rating: number
          games_played: number
          wins: number
          change: number | null
        }[]
      }
      get_club_names: {
        Args: {
          p_clan_id: string
        }
        Returns: Json | null
      }
      get_club_role: {
        Args: {
          p_user_id: string
          p_clan_id: string
        }
        Returns: string | null
      }
      get_community_figures: {
        Args: {
          p_month: string
          p_clan_id?: string | null
          p_public_only?: boolean
          p_next_month?: string | null
        }
        Returns: {
          players: number | null
          tournaments: number | null
          games: number | null
        }[]
      }
      get_credit_totals: {
        Args: never
        Returns: {
          credited: number | null
          debited: number | null
          movements: number | null
        }
      }
      get_cross_rating: {
        Args: {
          p_clan_id?: string | null
          p_sought?: string
          p_by_month?: boolean
          p_limit?: number
          p_player_id?: string | null
          p_offset?: number
        }
        Returns: {
          place: number
          id: string
          name: string
          avatar_url: string | null
          manual_rank: string | null
          elo_rating: number
          games_played: number
          wins: number
          rating: number | null
          month_change: number | null
          clubs: Json | null
          trend: number[] | null
          found: number | null
        }[]
      }
      get_cross_rating_overview: {
        Args: never
        Returns: {
          players: number | null
          clubs: number | null
          in_several_clubs: number | null
          best_clubs: Json | null
          champions: Json | null
          risers: Json | null
        }[]
      }
      get_family: {
        Args: {
          p_clan_id: string
        }
        Returns: {
          id: string
          player_id: string | null
          hierarchy_role: string | null
          name: string
          avatar_url: string | null
          elo_rating: number
          games_played: number
        }[]
      }
      get_last_import: {
        Args: {
          p_clan_id?: string | null
        }
        Returns: Json | null
      }
      get_leaderboard: {
        Args: {
          p_clan_id?: string | null
          p_public_only?: boolean
          p_since?: string | null
          p_sought?: string
          p_limit?: number
          p_offset?: number
        }
        Returns: {
          place: number
          id: string
          name: string
          avatar_url: string | null
          manual_rank: string | null
          elo_rating: number
          games_played: number
          wins: number
          change: number | null
          is_own: boolean
          is_listed: boolean | null
          found: number | null
          ranked: number | null
          all_games: number | null
          best_rating: number | null
        }[]
      }
      get_left_evenings: {
        Args: {
          p_clan_id: string
        }
        Returns: {
          result_id: string | null
          played_at: string | null
          players: number | null
          winner: string | null
        }[]
      }
      get_live_changes: {
        Args: {
          p_subjects: string[]
          p_seconds: number
        }
        Returns: {
          subject: string | null
          ids: string[] | null
        }[]
      }
      get_online_tournament_totals: {
        Args: never
        Returns: {
          total: number | null
          running: number | null
          open: number | null
          prize_pool: number
        }
      }
      get_own_clubs: {
        Args: never
        Returns: {
          id: string
          name: string
          logo_url: string | null
          primary_color: string | null
          subdomain: string | null
          custom_domain: string | null
          role: string | null
        }[]
      }
      get_person: {
        Args: {
          p_player_id: string
        }
        Returns: {
          id: string
          name: string
          avatar_url: string | null
          manual_rank: string | null
          elo_rating: number
          games_played: number
          wins: number
          created_at: string
        }[]
      }
      get_person_clubs: {
        Args: {
          p_player_id: string
        }
        Returns: {
          id: string
          name: string
          logo_url: string | null
          primary_color: string | null
          elo_rating: number
          games_played: number
          wins: number
          games_here: number | null
          wins_here: number | null
        }[]
      }
      get_person_results: {
        Args: {
          p_player_id: string
        }
        Returns: {
          id: string
          tournament_name: string | null
          clan_id: string | null
          club_name: string | null
          club_color: string | null
          position: number | null
          elo_change: number | null
          created_at: string
          knockouts_count: number
          knockout_bounty_earned: number | null
          elo_after: number | null
          form_after: number | null
        }[]
      }
      get_play_figures: {
        Args: {
          p_player_id: string
        }
        Returns: {
          part: string | null
          hands: number | null
          vpip: number | null
          pfr: number | null
          three_bets: number | null
          three_bet_chances: number | null
          bets: number | null
          calls: number | null
          cbets: number | null
          cbet_chances: number | null
          cbet_folds: number | null
          cbets_faced: number | null
          flops: number | null
          showdowns: number | null
          showdowns_won: number | null
        }[]
      }
      get_player_available_entries: {
        Args: {
          p_player_id: string
        }
        Returns: number | null
      }
      get_player_clubs: {
        Args: {
          p_player_id: string
        }
        Returns: {
          id: string
          name: string
          logo_url: string | null
          primary_color: string | null
          is_public: boolean
          subdomain: string | null
          custom_domain: string | null
          has_joined: boolean | null
          elo_rating: number
          games_played: number
          wins: number
          games_here: number | null
          wins_here: number | null
        }[]
      }
      get_player_results: {
        Args: {
          p_player_id: string
          p_limit?: number
          p_clan_id?: string | null
          p_public_only?: boolean
        }
        Returns: {
          id: string
          tournament_id: string | null
          tournament_name: string | null
          tournament_format: string | null
          clan_id: string | null
          club_name: string | null
          club_color: string | null
          field_size: number | null
          position: number | null
          elo_before: number | null
          elo_after: number | null
          elo_change: number | null
          prize_amount: number | null
          created_at: string
          knockouts_count: number
          knockout_bounty_earned: number | null
          knocker_id: string | null
          knocker_name: string | null
          overall_before: number | null
          overall_after: number | null
        }[]
      }
      get_player_summary: {
        Args: {
          p_player_id: string
          p_clan_id?: string | null
          p_public_only?: boolean
        }
        Returns: {
          results: number | null
          top_three: number | null
          best_place: number | null
          average_place: number | null
          average_change: number | null
          best_gain: number | null
          win_streak: number | null
          knockouts: number | null
          global_rank: number | null
          total_change: number | null
        }[]
      }
      get_player_totals: {
        Args: never
        Returns: {
          players: number | null
          accounts: number | null
          average_rating: number | null
          games: number | null
          wins: number
        }[]
      }
      get_player_tournament_table: {
        Args: {
          p_tournament_id: string
          p_player_id: string
        }
        Returns: {
          success: boolean
          error: string | null
          table_assigned: boolean | null
          table_id: string | null
          table_name: string | null
          seat_number: number | null
          chips: number
          finish_position: number | null
        }
      }
      get_players_public: {
        Args: never
        Returns: {
          id: string
          name: string
          avatar_url: string | null
          elo_rating: number
          games_played: number
          wins: number
          manual_rank: string | null
        }[]
      }
      get_poker_hand: {
        Args: {
          p_hand_id: string
        }
        Returns: Json | null
      }
      get_poker_hands: {
        Args: {
          p_player_id: string
          p_table_id?: string | null
          p_before?: string | null
          p_limit?: number
          p_hand_id?: string | null
        }
        Returns: Json | null
      }
      get_poker_totals: {
        Args: {
          p_since: string
        }
        Returns: {
          tables: number | null
          active_tables: number | null
          active_players: number | null
          hands_today: number | null
          open_hands: number | null
          stuck_hands: number | null
        }
      }
      get_present_player: {
        Args: {
          p_player_id: string
        }
        Returns: string | null
      }
      get_rated_people: {
        Args: {
          p_player_ids?: string[] | null
          p_after_player_id?: string | null
        }
        Returns: {
          id: string
          name: string
          elo_rating: number
          games_played: number
          wins: number
          manual_rank: string | null
          avatar_url: string | null
        }[]
      }
      get_rating_corrections: {
        Args: {
          p_clan_id?: string | null
          p_player_id?: string | null
        }
        Returns: {
          id: string
          player_id: string | null
          player_name: string | null
          avatar_url: string | null
          rating_before: number | null
          rating_after: number | null
          reason: string | null
          corrected_by: string | null
          created_at: string
        }[]
      }
      get_rating_figures: {
        Args: {
          p_clan_id?: string | null
        }
        Returns: {
          players: number | null
          active_players: number | null
          games: number | null
          tournaments: number | null
        }
      }
      get_recent_results: {
        Args: {
          p_clan_id?: string | null
        }
        Returns: {
          id: string
          tournament_name: string | null
          player_name: string | null
          elo_before: number | null
          elo_after: number | null
          elo_change: number | null
          place: number
          created_at: string
          knockouts: number | null
          bounties: number | null
        }[]
      }
      get_removed_members: {
        Args: {
          p_clan_id: string
        }
        Returns: Json | null
      }
      get_results_overview: {
        Args: {
          p_clan_id: string
        }
        Returns: {
          tournaments: number | null
          participants: number | null
          leader_name: string | null
          leader_points: number | null
          top: Json | null
        }[]
      }
      get_sign_in_ways: {
        Args: never
        Returns: {
          address: string
          way: string | null
          name: string
          can_go: boolean | null
          came_at: string | null
          goes_from: string | null
          leaves_at: string | null
          is_coming: boolean | null
          counts_from: string | null
          opens_at: string | null
        }[]
      }
      get_site_figures: {
        Args: {
          p_zone?: string
        }
        Returns: {
          texts: number | null
          active_texts: number | null
          pictures: number | null
          new_pictures: number | null
          players: number | null
          new_players: number | null
          tournaments: number | null
          new_tournaments: number | null
          players_by_day: number[] | null
          entries_by_day: number[] | null
          entries_by_hour: number[] | null
          last_text: string | null
          last_picture: string | null
          last_tournament: string | null
        }[]
      }
      get_system_counters: {
        Args: never
        Returns: {
          active_tournaments: number | null
          players: number | null
          weekly_games: number | null
          average_rating: number | null
        }[]
      }
      get_system_statistics: {
        Args: never
        Returns: {
          players_count: number | null
          tournaments_count: number | null
          game_results_count: number | null
          last_updated: string | null
        }
      }
      get_top_spenders: {
        Args: {
          p_clan_id: string
          p_from?: string
          p_to?: string
        }
        Returns: {
          id: string
          nickname: string | null
          avatar_url: string | null
          total: number | null
          tournaments: number | null
          of_players: number | null
        }[]
      }
      get_unrated_tournaments: {
        Args: {
          p_clan_id?: string | null
        }
        Returns: {
          id: string
          name: string
          finished_at: string | null
          entries: number | null
        }[]
      }
      get_user_clan_id: {
        Args: {
          p_user_id: string
          p_wanted?: string | null
        }
        Returns: string | null
      }
      get_user_profile: {
        Args: {
          user_uuid: string
        }
        Returns: {
          user_id: string | null
          user_role: string | null
          email: string | null
          full_name: string | null
          avatar_url: string | null
          plays_online: boolean | null
        }[]
      }
      give_game_result: {
        Args: {
          p_result_id: string
          p_player_id: string
          p_seen?: Json | null
        }
        Returns: undefined
      }
      grant_diamond_bonus: {
        Args: {
          p_amount: number
          p_key?: string | null
        }
        Returns: {
          granted: number | null
          refused: number | null
        }
      }
      import_club_players: {
        Args: {
          p_clan_id: string
          p_people: Json
          p_import?: string | null
        }
        Returns: Json | null
      }
      import_ratings: {
        Args: {
          p_rows: Json
          p_clan_id?: string | null
          p_import?: string | null
        }
        Returns: Json | null
      }
      invite_to_clan: {
        Args: {
          p_clan_id: string
          p_player_id: string
        }
        Returns: undefined
      }
      is_director: {
        Args: never
        Returns: boolean | null
      }
      issue_offline_tickets_for_winners: {
        Args: {
          p_tournament_id: string
          p_top_positions: number
          p_entries_per_position: number[]
        }
        Returns: {
          total_entries: number | null
          tickets_issued: number | null
        }
      }
      join_accounts: {
        Args: {
          p_code: string
        }
        Returns: undefined
      }
      join_club: {
        Args: {
          p_clan_id: string
        }
        Returns: undefined
      }
      join_noted_player: {
        Args: {
          p_player_id: string
        }
        Returns: undefined
      }
      keep_clocks: {
        Args: never
        Returns: undefined
      }
      keep_number: {
        Args: {
          p_proof: string
          p_is_new?: boolean
        }
        Returns: string | null
      }
      keep_phone_code: {
        Args: {
          p_phone: string
          p_code_hash: string
          p_sender: string
          p_most: number
        }
        Returns: string | null
      }
      late_register_tournament_player: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_key?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
          table_id: string | null
          table_name: string | null
          seat_number: number | null
        }
      }
      leave_club: {
        Args: {
          p_clan_id: string
        }
        Returns: undefined
      }
      leave_club_role: {
        Args: {
          p_clan_id: string
        }
        Returns: undefined
      }
      leave_family: {
        Args: {
          p_clan_id: string
          p_player_id: string
        }
        Returns: undefined
      }
      leave_online_tournament: {
        Args: {
          p_tournament_id: string
          p_player_id: string
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      leave_poker_table: {
        Args: {
          p_table_id: string
          p_player_id: string
        }
        Returns: {
          success: boolean
          error: string | null
          paid: number | null
          is_waiting: boolean | null
        }
      }
      missing_consents: {
        Args: {
          p_clan_id: string
        }
        Returns: {
          id: string
          doc_type: string
          content_md: string | null
          version: number
        }[]
      }
      move_online_player: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_table_id: string
          p_seat: number
        }
        Returns: {
          is_waiting: boolean | null
        }
      }
      move_player_seat: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_seat_number?: number | null
          p_from_seat?: number | null
          p_players_per_table?: number | null
          p_key?: string | null
        }
        Returns: undefined
      }
      name_joined: {
        Args: {
          p_code: string
        }
        Returns: string[] | null
      }
      note_number_use: {
        Args: {
          p_phone: string
        }
        Returns: undefined
      }
      note_poker_farewell: {
        Args: {
          p_table_id: string
          p_player_id: string
          p_text: string
        }
        Returns: undefined
      }
      note_poker_hands: {
        Args: {
          p_hands: Json
        }
        Returns: undefined
      }
      note_poker_seats: {
        Args: {
          p_table_id: string
          p_seats: Json
        }
        Returns: undefined
      }
      open_club: {
        Args: {
          p_id?: string | null
          p_subdomain?: string | null
          p_custom_domain?: string | null
        }
        Returns: Json | null
      }
      open_poker_hand: {
        Args: {
          p_server_id: string
          p_table_id: string
        }
        Returns: Json | null
      }
      pass_number_on: {
        Args: {
          p_phone: string
        }
        Returns: undefined
      }
      pause_tournament: {
        Args: {
          tournament_id_param: string
        }
        Returns: undefined
      }
      prepare_end: {
        Args: {
          p_tournament_id: string
          p_changes?: Json
          p_entry_ids?: string[]
          p_version?: string | null
        }
        Returns: string | null
      }
      process_online_tournament_rebuy: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_key?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
          new_chips: number | null
        }
      }
      prove_number: {
        Args: {
          p_phone: string
        }
        Returns: string | null
      }
      publish_tournament: {
        Args: {
          tournament_id_param: string
        }
        Returns: boolean | null
      }
      purchase_diamonds: {
        Args: {
          p_player_id: string
          p_rubles: number
          p_key?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      push_devices: {
        Args: {
          p_player_ids: string[]
          p_user_ids: string[]
        }
        Returns: {
          id: string
          endpoint: string
          p256dh: string
          auth: string
          person: string | null
        }[]
      }
      reachable_players: {
        Args: {
          p_player_ids: string[]
        }
        Returns: string[]
      }
      read_poker_table: {
        Args: {
          p_table_id: string
        }
        Returns: Json | null
      }
      read_rated_tournaments: {
        Args: {
          p_tournament_ids: string[]
        }
        Returns: {
          id: string
          is_over: boolean | null
          rated: Json | null
          version: string
          rated_version: string | null
        }[]
      }
      recount_games: {
        Args: {
          p_clan_id?: string | null
        }
        Returns: number | null
      }
      recount_ratings: {
        Args: {
          p_clan_id?: string | null
          p_preview?: boolean
        }
        Returns: {
          counted: number | null
          changed: number | null
        }
      }
      redistribute_chips_on_elimination: {
        Args: {
          eliminated_player_id: string
          tournament_id_param: string
        }
        Returns: undefined
      }
      refuse_other_self: {
        Args: {
          p_player_id: string
          p_is_refused?: boolean
        }
        Returns: undefined
      }
      register_players: {
        Args: {
          p_tournament_id: string
          p_people: Json
          p_more_places?: number
        }
        Returns: Json | null
      }
      register_test_players: {
        Args: {
          p_tournament_id: string
        }
        Returns: {
          registered: number | null
          error: string | null
        }
      }
      register_tournament_safe: {
        Args: {
          p_tournament_id: string
          p_player_id: string
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      remove_club_player: {
        Args: {
          p_clan_id: string
          p_player_id: string
        }
        Returns: undefined
      }
      remove_entries: {
        Args: {
          p_tournament_id: string
          p_entry_ids: string[]
          p_more_places?: number
          p_seen?: Json
        }
        Returns: string[] | null
      }
      remove_left_evening: {
        Args: {
          p_result_id: string
        }
        Returns: number | null
      }
      remove_players: {
        Args: {
          p_player_ids: string[]
          p_clan_id?: string | null
        }
        Returns: number | null
      }
      remove_poker_player: {
        Args: {
          p_table_id: string
          p_player_id: string
        }
        Returns: {
          is_waiting: boolean | null
        }
      }
      remove_tournament_registration: {
        Args: {
          p_registration_id?: string | null
          p_tournament_id?: string | null
          p_player_id?: string | null
          p_plays?: boolean | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      replace_blind_levels: {
        Args: {
          p_tournament_id: string
          p_levels: Json
          p_expected?: Json | null
        }
        Returns: Database['public']['Tables']['blind_levels']['Row'][]
        SetofOptions: { from: '*'; to: 'blind_levels'; isOneToOne: false; isSetofReturn: true }
      }
      replace_outside_picture: {
        Args: {
          p_before: string
          p_after: string
        }
        Returns: undefined
      }
      replace_picture_address: {
        Args: {
          p_before: string
          p_after: string
        }
        Returns: undefined
      }
      replace_tournament_payouts: {
        Args: {
          p_tournament_id: string
          p_payouts: Json
          p_expected?: Json | null
        }
        Returns: Database['public']['Tables']['tournament_payouts']['Row'][]
        SetofOptions: { from: '*'; to: 'tournament_payouts'; isOneToOne: false; isSetofReturn: true }
      }
      reset_ratings: {
        Args: {
          p_player_ids: string[]
          p_clan_id?: string | null
          p_results?: number | null
        }
        Returns: number | null
      }
      restore_player: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_free_seat?: number | null
          p_key?: string | null
          p_pressed_at?: string | null
        }
        Returns: number | null
      }
      resume_tournament: {
        Args: {
          tournament_id_param: string
        }
        Returns: undefined
      }
      return_entries: {
        Args: {
          p_tournament_id: string
          p_entry_ids: string[]
          p_more_places?: number
        }
        Returns: undefined
      }
      return_members: {
        Args: {
          p_clan_id: string
          p_player_ids?: string[] | null
        }
        Returns: number | null
      }
      return_player: {
        Args: {
          p_player_id: string
          p_owner_id: string
        }
        Returns: undefined
      }
      return_to_queue: {
        Args: {
          p_tournament_id: string
          p_player_id: string
          p_more_places?: number
          p_status?: string
        }
        Returns: undefined
      }
      rings_head: {
        Args: {
          p_head: string
          p_account: string
          p_event: string
        }
        Returns: boolean | null
      }
      runs_tournament: {
        Args: {
          p_tournament_id: string
        }
        Returns: boolean | null
      }
      save_club_telegram: {
        Args: {
          p_clan_id: string
          p_telegram_channel_id?: string | null
          p_telegram_bot_token?: string | null
        }
        Returns: undefined
      }
      save_page_content: {
        Args: {
          p_page_slug: string
          p_items: Json
          p_replaces?: string | null
        }
        Returns: undefined
      }
      save_testimonial: {
        Args: {
          p_changes: Json
          p_position?: number | null
          p_id?: string | null
        }
        Returns: undefined
      }
      save_tournament: {
        Args: {
          p_settings: Json
          p_levels?: Json | null
          p_tournament_id?: string | null
          p_corrected?: string[]
          p_copied_tournament_id?: string | null
          p_seen?: Json | null
          p_is_undo?: boolean
        }
        Returns: string | null
      }
      search_players: {
        Args: {
          p_sought?: string
          p_club_id?: string | null
          p_tournament_id?: string | null
          p_met_by?: string | null
          p_without?: string[]
          p_limit?: number
        }
        Returns: {
          id: string
          name: string
          avatar_url: string | null
          elo_rating: number
          games_played: number
          has_account: boolean | null
          contact: string | null
          last_game: string | null
          is_namesake: boolean | null
          club_name: string | null
        }[]
      }
      seat_poker_player: {
        Args: {
          p_table_id: string
          p_player_id: string
          p_seat: number
        }
        Returns: string | null
      }
      sells_diamonds: {
        Args: never
        Returns: boolean | null
      }
      send_waiting_changes: {
        Args: {
          p_changes: Json
        }
        Returns: {
          id: string
          code: string | null
          message: string
          answer: Json | null
        }[]
      }
      set_club_address: {
        Args: {
          p_clan_id: string
          p_subdomain?: string | null
        }
        Returns: boolean | null
      }
      set_club_rating: {
        Args: {
          p_clan_id: string
          p_player_id: string
          p_rating: number
          p_games?: number | null
          p_wins?: number | null
          p_top3?: number | null
          p_reason?: string | null
          p_seen?: number | null
        }
        Returns: undefined
      }
      set_player_credits: {
        Args: {
          p_player_id: string
          p_balance?: number
          p_seen?: number | null
        }
        Returns: undefined
      }
      settle_rankings: {
        Args: never
        Returns: undefined
      }
      sign_others_out: {
        Args: never
        Returns: undefined
      }
      spend_today: {
        Args: {
          p_what: string
          p_most: number
          p_whose?: string | null
          p_amount?: number
          p_sender?: string | null
          p_together?: number | null
        }
        Returns: boolean | null
      }
      start_online_tournament_with_seating: {
        Args: {
          p_tournament_id: string
        }
        Returns: {
          success: boolean
          error: string | null
          tables_created: number | null
          total_participants: number | null
        }
      }
      start_tournament: {
        Args: {
          tournament_id_param: string
          p_seen?: string | null
        }
        Returns: undefined
      }
      start_tournament_registration: {
        Args: {
          tournament_id_param: string
          p_started_by?: string | null
        }
        Returns: undefined
      }
      steer_online_tournament: {
        Args: {
          p_tournament_id: string
          p_action: string
        }
        Returns: {
          success: boolean
          error: string | null
          is_waiting: boolean | null
        }
      }
      store_clock: {
        Args: {
          p_tournament_id: string
          p_seen: Json
          p_change: Json
          p_key?: string | null
        }
        Returns: Database['public']['Tables']['tournaments']['Row'][]
        SetofOptions: { from: '*'; to: 'tournaments'; isOneToOne: false; isSetofReturn: true }
      }
      store_tournament_results: {
        Args: {
          p_tournaments: Json
          p_finishes?: boolean
          p_publishes?: boolean
        }
        Returns: undefined
      }
      take_back_import: {
        Args: {
          p_clan_id?: string | null
          p_import?: string | null
        }
        Returns: Json | null
      }
      take_failed_posts: {
        Args: never
        Returns: Database['public']['Tables']['club_failed_posts']['Row'][]
        SetofOptions: { from: '*'; to: 'club_failed_posts'; isOneToOne: false; isSetofReturn: true }
      }
      take_outside_pictures: {
        Args: never
        Returns: string[]
      }
      take_poker_farewell: {
        Args: {
          p_table_id: string
          p_player_id: string
        }
        Returns: string | null
      }
      take_receipt: {
        Args: never
        Returns: Json | null
      }
      take_timed_pushes: {
        Args: {
          p_now?: string
        }
        Returns: Database['public']['Tables']['sent_timed_pushes']['Row'][]
        SetofOptions: { from: '*'; to: 'sent_timed_pushes'; isOneToOne: false; isSetofReturn: true }
      }
      take_tournament_news: {
        Args: never
        Returns: Database['public']['Tables']['tournament_news']['Row'][]
        SetofOptions: { from: '*'; to: 'tournament_news'; isOneToOne: false; isSetofReturn: true }
      }
      tend_poker: {
        Args: {
          p_server_id: string
          p_address: string
          p_wanted: string[]
        }
        Returns: Json | null
      }
      tend_queues: {
        Args: never
        Returns: Database['public']['Tables']['tournament_queue']['Row'][]
        SetofOptions: { from: '*'; to: 'tournament_queue'; isOneToOne: false; isSetofReturn: true }
      }
      tend_sign_in_ways: {
        Args: {
          p_told: number[]
        }
        Returns: {
          id: number
          address: string
          kind: string
          detail: string | null
        }[]
      }
      undo_entering: {
        Args: {
          p_tournament_id: string
          p_entry_ids: string[]
          p_more_places?: number
          p_status?: string | null
        }
        Returns: undefined
      }
      update_player_rating_safe: {
        Args: {
          p_player_id: string
          p_new_rating: number
          p_reason?: string | null
          p_seen?: number | null
        }
        Returns: {
          success: boolean
          error: string | null
          player_name: string | null
          change: number | null
        }
      }
      update_player_safe: {
        Args: {
          p_player_id: string
          p_name?: string | null
          p_avatar_url?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      update_timer_only_safe: {
        Args: {
          p_tournament_id: string
          p_timer_remaining: number
        }
        Returns: undefined
      }
      use_phone_code: {
        Args: {
          p_phone: string
          p_used_hash?: string | null
        }
        Returns: undefined
      }
      use_tournament_ticket: {
        Args: {
          p_ticket_id: string
          p_tournament_id?: string | null
          p_key?: string | null
        }
        Returns: {
          success: boolean
          error: string | null
        }
      }
      written_types: {
        Args: {
          p_clan_id: string
        }
        Returns: string[] | null
      }
    }
    Enums: Record<never, never>
    CompositeTypes: Record<never, never>
  }
}

type Public = Database['public']
type Relations = Public['Tables'] & Public['Views']

export type Tables<Name extends keyof Relations> = Relations[Name]['Row']
export type TablesInsert<Name extends keyof Public['Tables']> = Public['Tables'][Name]['Insert']
export type TablesUpdate<Name extends keyof Public['Tables']> = Public['Tables'][Name]['Update']
